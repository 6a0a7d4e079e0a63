#include "features/ai/chat/provider_api.h"
#include <QRandomGenerator>
#include <QtTest>

/// Recorded replies of both providers and their expected results are in the development server,
/// which also replays them.
class TestProviderStreams : public QObject {
    Q_OBJECT
private slots:
    void initTestCase();
    void parsesReplies_data() { addStreams(); }
    void parsesReplies();
    void parsesAnyChunking_data() { addStreams(); }
    void parsesAnyChunking();
    void parsesErrors_data();
    void parsesErrors();

private:
    void addStreams();
    static QByteArray fileNamed(const QString &name);
    Json expected_;
};

static AiProvider providerOf(const QString &stream) {
    return stream.startsWith("openai") ? AiProvider::openai : AiProvider::claude;
}

/// The tools used in the recordings, as far as they have optional arguments.
static const QList<ChatToolDef> tools{
    {.name = "search_words", .parameters = {{"required", {"query"}}}},
    {.name = "lookup_word", .parameters = {{"required", {"terms"}}}},
    {.name = "create_wordbook", .parameters = {{"required", {"name"}}}},
    {.name = "add_word",
        .parameters = {{"required", {"items"}},
            {"properties",
                {{"items",
                    {{"items", {{"type", "object"}, {"required", {"dictRef", "meaning"}}}}}}}}}},
    {.name = "edit_word", .parameters = {{"required", {"wordId"}}}},
    {.name = "list_wordbooks", .parameters = Json::object()},
};

static ChatReply read(const QString &stream, const QByteArrayList &pieces, bool searches) {
    const ChatTurnRequest question{
        .tools = tools, .messages = {{.id = "question"}}, .webSearch = searches};
    const auto reader = apiOf(providerOf(stream)).reader(question);
    SseDecoder decoder;
    for (const QByteArray &piece : pieces)
        for (const SseEvent &event : decoder.take(piece)) reader->take(event);
    for (const SseEvent &event : decoder.finish()) reader->take(event);
    reader->fail(AiError::streamInterrupted);  // ignored if it has already ended
    return reader->reply();
}

static Json told(const ChatReply &reply, const Json &expected) {
    Json told{{"asked", expected["asked"]}};
    if (expected.contains("hostedSearch")) told["hostedSearch"] = true;
    if (expected.contains("parts")) told["parts"] = expected["parts"];
    told["text"] = reply.text.toStdString();
    for (const ToolCall &call : reply.calls) {
        Json &list = told[call.readable() ? "calls" : "unreadableCalls"];
        list += Json{{"id", call.id.toStdString()}, {"name", call.name.toStdString()}};
        if (call.readable()) list.back()["input"] = call.input;
    }
    if (reply.error) {
        told["failure"] = wireName(reply.error->failure).toStdString();
        told["code"] = reply.error->code.toStdString();
        return told;
    }
    if (expected.contains("webSources")) {
        told["webSources"] = Json::array();
        for (const WebSource &source : reply.webSources) {
            Json json = source.toJson();
            const QString known = QString::fromStdString(
                expected["webSources"][told["webSources"].size()].value("passage", ""));
            json["passage"] = reply.text.first(*source.end).last(known.size()).toStdString();
            told["webSources"] += json;
        }
    }
    if (reply.paused) told["paused"] = true;
    constexpr const char *reasons[] = {"stop", "length", "toolCall"};
    told["finishReason"] = reasons[int(reply.finishReason)];
    const auto &[input, output, cached, written, reasoning] = reply.usage;
    told["usage"] = {{"inputTokens", *input}, {"outputTokens", *output},
        {"cachedInputTokens", *cached}, {"cacheWriteInputTokens", *written}};
    if (reasoning) told["usage"]["reasoningOutputTokens"] = *reasoning;
    if (expected.contains("continuation")) told["continuation"] = expected["continuation"];
    return told;
}

QByteArray TestProviderStreams::fileNamed(const QString &name) {
    QFile file(QFINDTESTDATA("../devserver/data/streams/" + name));
    return file.open(QFile::ReadOnly) ? file.readAll() : QByteArray();
}

void TestProviderStreams::initTestCase() { expected_ = parseJson(fileNamed("expected.json")); }

void TestProviderStreams::addStreams() {
    QTest::addColumn<QString>("stream");
    for (const auto &[name, reply] : expected_["streams"].items())
        QTest::newRow(name.c_str()) << QString::fromStdString(name);
}

void TestProviderStreams::parsesReplies() {
    QFETCH(QString, stream);
    const Json &expected = expected_["streams"][stream.toStdString()];
    const ChatReply reply = read(stream, {fileNamed(stream)}, expected.contains("hostedSearch"));
    QCOMPARE(QString::fromStdString(told(reply, expected).dump(1)),
        QString::fromStdString(expected.dump(1)));
}

void TestProviderStreams::parsesAnyChunking() {
    QFETCH(QString, stream);
    const Json &expected = expected_["streams"][stream.toStdString()];
    const QByteArray whole = fileNamed(stream);
    QByteArrayList bytes, pieces;
    for (const char byte : whole) bytes += QByteArray(1, byte);
    QVERIFY(told(read(stream, bytes, expected.contains("hostedSearch")), expected) == expected);
    QList<qsizetype> cuts{0, whole.size()};
    for (int i = 0; i < 200; ++i) cuts += QRandomGenerator::global()->bounded(whole.size());
    std::ranges::sort(cuts);
    for (qsizetype i = 1; i < cuts.size(); ++i)
        pieces += whole.mid(cuts[i - 1], cuts[i] - cuts[i - 1]);
    QVERIFY(told(read(stream, pieces, expected.contains("hostedSearch")), expected) == expected);
}

void TestProviderStreams::parsesErrors_data() {
    QTest::addColumn<int>("place");
    for (int i = 0; i < int(expected_["refusedRequests"].size()); ++i) {
        const Json &refused = expected_["refusedRequests"][i];
        QTest::addRow("%s %d %s", refused["provider"].get<std::string>().c_str(), i,
            refused["failure"].get<std::string>().c_str())
            << i;
    }
}

void TestProviderStreams::parsesErrors() {
    QFETCH(int, place);
    const Json &refused = expected_["refusedRequests"][place];
    const ProviderApi &api =
        apiOf(refused["provider"] == "openai" ? AiProvider::openai : AiProvider::claude);
    QCOMPARE(wireName(failureOf(api.httpError(refused["status"], refused["body"]["error"])))
                 .toStdString(),
        refused["failure"].get<std::string>());
}

QTEST_GUILESS_MAIN(TestProviderStreams)
#include "test_provider_streams.moc"
