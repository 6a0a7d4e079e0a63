#include "features/ai/keys/api_key.h"
#include <QtTest>

class TestApiKey : public QObject {
    Q_OBJECT
private slots:
    void acceptsOnlyKeys_data();
    void acceptsOnlyKeys();
    void masksKey();
};

using Issue = ApiKeyFormatIssue;
Q_DECLARE_METATYPE(std::optional<Issue>)

void TestApiKey::acceptsOnlyKeys_data() {
    QTest::addColumn<AiProvider>("provider");
    QTest::addColumn<QString>("typed");
    QTest::addColumn<std::optional<Issue>>("issue");
    const auto row = [](const char *name, AiProvider provider, const QString &typed,
                         std::optional<Issue> issue = {}) {
        QTest::newRow(name) << provider << typed << issue;
    };
    using enum AiProvider;
    row("good", claude, "sk-ant-abcd1234");
    row("with a line end", claude, " sk-ant-abcd1234\r\n");
    row("good for the other", openai, "sk-proj-abcd1234");
    row("as long as may be", openai, "sk-" + QString(509, 'a'));
    row("nothing but space", openai, " \n", Issue::empty);
    row("too long, whatever it holds", openai, "sk " + QString(510, 'a'), Issue::tooLong);
    row("a line end inside", claude, "sk-ant-ab\ncd1234", Issue::whitespace);
    row("an ideographic space inside", claude, "sk-ant-ab　cd1234", Issue::whitespace);
    row("the beginning alone", claude, "sk-ant-", Issue::notAKey);
    row("in capitals", claude, "SK-ANT-abcd1234", Issue::notAKey);
    row("a letter that no key has", openai, "sk-abcdé234", Issue::notAKey);
    row("a word", openai, "password", Issue::notAKey);
    row("rules an organisation", claude, "sk-ant-admin01-abcd", Issue::adminKey);
    row("rules another organisation", openai, "sk-admin-abcd", Issue::adminKey);
    row("opens another service", claude, "sk-ant-oat01-abcd", Issue::notAKey);
    row("of the other provider, who must not see it", openai, "sk-ant-abcd1234",
        Issue::otherProvider);
    row("of the other provider", claude, "sk-proj-abcd1234", Issue::notAKey);
}

void TestApiKey::acceptsOnlyKeys() {
    QFETCH(AiProvider, provider);
    QFETCH(QString, typed);
    QFETCH(std::optional<Issue>, issue);
    const auto parsed = parseApiKey(provider, typed);
    if (issue) QCOMPARE(std::get<Issue>(parsed), *issue);
    else QCOMPARE(std::get<QString>(parsed), typed.trimmed());
}

void TestApiKey::masksKey() {
    QCOMPARE(maskedKey(AiProvider::claude, "sk-ant-abcd1234"), "sk-ant-…1234");
    QCOMPARE(maskedKey(AiProvider::openai, "sk-ab"), "sk-…ab");
}

QTEST_APPLESS_MAIN(TestApiKey)
#include "test_api_key.moc"
