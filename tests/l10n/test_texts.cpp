/*
 * Checks the texts of the interface along the ways they are reached: from QML through Tr, from C++
 * through the text groups, and by path with at(). They all read from a Texts object, which starts
 * in Korean and can be switched at any time. The last tests turn to the table behind the texts:
 * one compares names quoted in the manual with those of the interface, the other runs the
 * generator on small tables and checks its messages.
 */
#include "core/app_engine.h"
#include "text_groups.h"
#include <QProcess>
#include <QQmlComponent>
#include <QTemporaryDir>
#include <QtTest>

class TestTexts : public QObject {
    Q_OBJECT
private slots:
    void updatesScreensAtOnce();
    void instancesHaveOwnLanguage();
    void selectsLanguageByTag_data();
    void selectsLanguageByTag();
    void insertsValuesVerbatim();
    void valuesKeepDirectionOfSentence_data();
    void valuesKeepDirectionOfSentence();
    void formatsNumbers();
    void findsByPath();
    void manualUsesNamesOfInterface();
    void invalidTableFailsBuild_data();
    void invalidTableFailsBuild();
};

/// A page with its own engine, like each running instance.
struct Screen {
    explicit Screen(Texts &texts) {
        // Comes before the component is created, because its bindings read Tr at once.
        engine.provide(texts);
        QQmlComponent component(&engine);
        component.setData(R"(import QtQml
            import Quelta.Texts
            QtObject {
                property int count: 1
                property string button: Tr.common.cancel
                property string nested: Tr.settings.quiz.followUpHoursLater(count)
                property string added: Tr.scan.wordsAdded(count)
                property string gap: Tr.settings.listenGapUnit(count)
            })",
            {});
        root.reset(component.create());
        // Without a root, operator[] would dereference null, so a mistake in the QML ends the run
        // with its message.
        if (!root) qFatal("%s", qPrintable(component.errorString()));
    }
    QString operator[](const char *name) const { return root->property(name).toString(); }
    // Declared before root, so that the object is destroyed while its engine still exists.
    AppEngine engine;
    std::unique_ptr<QObject> root;
};

void TestTexts::updatesScreensAtOnce() {
    Texts texts;
    Screen screen(texts);
    QCOMPARE(screen["button"], "취소");
    // The parameter is a real number, so the int 1 is shown as 1.0.
    QCOMPARE(screen["gap"], "1.0초");
    texts.setLocale(AppLocale::en);
    QCOMPARE(screen["button"], "Cancel");
    QCOMPARE(screen["nested"], "1 hour later");
    // Changes a value instead of the language; the bindings have to follow both.
    screen.root->setProperty("count", 12345);
    QCOMPARE(screen["added"], "Added 12345 words");
    texts.setLocale(AppLocale::ko);
    QCOMPARE(screen["added"], "12345개 단어를 추가했어요");
}

void TestTexts::instancesHaveOwnLanguage() {
    Texts window, overlay;
    Screen inWindow(window), inOverlay(overlay);
    window.setLocale(AppLocale::en);
    QCOMPARE(inWindow["button"], "Cancel");
    QCOMPARE(inOverlay["button"], "취소");
    // A text group made directly in C++ follows the language of the Texts it is given, just as the
    // page does.
    QCOMPARE(CommonTexts(overlay).cancel(), "취소");
}

void TestTexts::selectsLanguageByTag_data() {
    QTest::addColumn<QString>("tag");
    QTest::addColumn<AppLocale>("locale");
    // The first part of the tag decides, whether a hyphen or an underscore follows.
    for (const char *tag : {"en", "en-GB", "en_US", "en-Latn-US"})
        QTest::newRow(tag) << QString(tag) << AppLocale::en;
    // Everything else falls back to Korean. "english" shows that comparing only the first two
    // letters would be wrong.
    for (const char *tag : {"ko", "ko-KR", "ja", "", "no language", "english"})
        QTest::newRow(tag) << QString(tag) << AppLocale::ko;
}

void TestTexts::selectsLanguageByTag() {
    QFETCH(QString, tag);
    QFETCH(AppLocale, locale);
    Texts texts;
    // Starts from the other language, so that a call without effect fails, also for tags that fall
    // back to Korean.
    texts.setLocale(locale == AppLocale::ko ? AppLocale::en : AppLocale::ko);
    texts.setLocaleRaw(tag);
    QCOMPARE(texts.currentLocale(), locale);
}

void TestTexts::insertsValuesVerbatim() {
    Texts texts;
    texts.setLocale(AppLocale::en);
    // Values that look like placeholders or markup must appear as typed, without being filled in
    // or escaped.
    for (const char *typed : {"{tag}", "%1", "{n} {", "}", "", "<b>&amp;</b>", "{{tag}}"})
        QCOMPARE(
            CommonTexts(texts).removeTag(typed), QString("Remove %1 tag").replace("%1", typed));
    QCOMPARE(QuizTexts(texts).askAiPrompt("{term}", "{reading}").count("{term}"), 1);
    QCOMPARE(GameOcrTexts(texts).profileTargetLabel("{label}", "{kind}"), "{label} · {kind}");
}

void TestTexts::valuesKeepDirectionOfSentence_data() {
    QTest::addColumn<QString>("name");
    QTest::addColumn<QString>("inserted");
    // U+202E forces the text after it to run from right to left. U+2068 opens an isolate, which
    // keeps such effects inside, and U+2069 closes it.
    const QString override(QChar(0x202E)), open(QChar(0x2068)), close(QChar(0x2069));
    // A name that runs from left to right as the sentence does gets no additional characters.
    QTest::newRow("plain") << "미나 水野 Ñ" << "미나 水野 Ñ";
    QTest::newRow("unclosed override") << "M" + override << open + "M" + override + close;
    // The name's own isolate characters are dropped. Its leading U+2069 would otherwise close the
    // isolate early and let the override reverse the rest of the sentence.
    QTest::newRow("tries to leave its isolate")
        << close + override + "M" + open << open + override + "M" + close;
    QTest::newRow("Hebrew") << "שלום" << open + "שלום" + close;
}

void TestTexts::valuesKeepDirectionOfSentence() {
    QFETCH(QString, name);
    Texts texts;
    texts.setLocale(AppLocale::en);
    // Removes the words around the name, so that only the inserted part with its marks is
    // compared.
    QTEST(CommonTexts(texts).removeTag(name).remove("Remove ").remove(" tag"), "inserted");
}

void TestTexts::formatsNumbers() {
    Texts texts;
    // Real numbers show as many digits as they need to be exact, at least one after the point and
    // no exponent: 1e6 gives 1000000.0.
    for (auto [seconds, shown] : {std::pair{1.0, "1.0초"}, {0.5, "0.5초"},
             {0.1 + 0.2, "0.30000000000000004초"}, {1e6, "1000000.0초"}, {-2.0, "-2.0초"}})
        QCOMPARE(SettingsTexts(texts).listenGapUnit(seconds), shown);
    QCOMPARE(WordbooksTexts(texts).wordCount(1234567), "단어 1234567개");
    QCOMPARE(WordbooksTexts(texts).wordCount(-1), "단어 -1개");
    texts.setLocale(AppLocale::en);
    // English has a singular for 1 alone; 0 takes the plural.
    for (auto [count, shown] : {std::pair{0, "0 words"}, {1, "1 word"}, {2, "2 words"}})
        QCOMPARE(WordbooksTexts(texts).wordCount(count), shown);
}

void TestTexts::findsByPath() {
    Texts texts;
    QCOMPARE(texts.at(u"common.cancel"), "취소");
    QCOMPARE(texts.at(u"settings.quiz.followUpHoursLater", {{u"n", 3}}),
        SettingsTexts(texts).quiz().followUpHoursLater(3));
    QCOMPARE(texts.at(u"reportHistory.title"), ReportHistoryTexts(texts).title());
    QCOMPARE(
        texts.at(u"extensionConnect.approveFailed"), ExtensionConnectTexts(texts).approveFailed());
    // Two entries of the table hold the same words in both languages, so changing one means
    // changing the other.
    for (const auto locale : {AppLocale::ko, AppLocale::en}) {
        texts.setLocale(locale);
        QCOMPARE(texts.at(u"aiFailure.actionEnterKey"), AiGateTexts(texts).keyMissingButton());
    }
    // An empty path, a group instead of a text, another case, an additional space and a key cut
    // short all give no value.
    for (const auto *miss :
        {u"", u"quiz", u"settings.quiz", u"Common.cancel", u"common.cancel ", u"common.cance"})
        QVERIFY(!texts.at(miss));
}

/// Korean texts quote the names of buttons and pages. Where one does, the English text has its name
/// too. The guide for the browser extension is about other programs.
void TestTexts::manualUsesNamesOfInterface() {
    QFile table(QT_TESTCASE_SOURCEDIR "/../app/l10n/texts.tsv");
    QVERIFY(table.open(QFile::ReadOnly));
    QList<QStringList> rows;
    QMultiHash<QString, QString> names;  // English by Korean
    for (const QString &line : QString::fromUtf8(table.readAll()).split('\n')) {
        rows += line.split('\t');
        // The empty piece after the last line break has one cell. It stays in rows, but its empty
        // key does not match the pattern below, so its missing cells are not read.
        if (rows.last().size() != 4) continue;
        // The cells are key, parameters, English and Korean. A value in brackets at the end is cut
        // off, so "Words ({n})" would be entered as "Words". One Korean name may have several
        // English ones, hence the multi-hash.
        names.insert(rows.last()[3].section(" ({", 0, 0), rows.last()[2].section(" ({", 0, 0));
    }
    // Leaves out keys that begin with "manual.safari". A quote may be a path such as "A → B",
    // whose parts are names of their own.
    static const QRegularExpression manual("^(manual\\.(?!safari)|onboarding\\.)"),
        quoted("「(.+?)」"), separator(" → | / |·");
    QStringList wrong;
    for (const QStringList &row : rows) {
        if (!row[0].contains(manual)) continue;
        for (const auto &quote : quoted.globalMatch(row[3])) {
            const QString whole = quote.captured(1);
            // A quote that is a name as a whole is not split, even if it contains a separator. For
            // a Korean name missing from the table, values() is empty and none_of is true, so it
            // is reported as well.
            for (const QString &name :
                names.contains(whole) ? QStringList(whole) : whole.split(separator))
                if (std::ranges::none_of(names.values(name), [&](const QString &english) {
                        // One of the English names is enough, in any case, since it may stand
                        // within a sentence.
                        return row[2].contains(english, Qt::CaseInsensitive);
                    }))
                    wrong += row[0] + ": " + name;
        }
    }
    QVERIFY2(wrong.isEmpty(), qPrintable(wrong.join('\n')));
}

void TestTexts::invalidTableFailsBuild_data() {
    QTest::addColumn<QByteArray>("rows");
    QTest::addColumn<QByteArray>("message");
    const auto row = [](const char *name, const char *rows, const char *message) {
        QTest::newRow(name) << QByteArray(rows) << QByteArray(message);
    };
    // An empty message stands for a table that the generator accepts.
    row("sound", "a.b\tn:int\t{n}\t{n}개\na.d\t\tD\t디", "");
    row("no Korean", "a.b\t\tB\t", "2: error: a.b has no Korean text");
    row("no English", "a.b\t\tB\t비\na.c\t\t\t시", "3: error: a.c has no English text");
    row("twice", "a.b\t\tB\t비\na.c\t\tC\t시\na.b\t\tB\t비",
        "4: error: a.b stands in line 2 already");
    row("missing cell", "a.b\t\tB", "2: error: a.b: 3 cells instead of 4");
    row("one language lacks a value", "a.b\tn:int\t{n} words\t단어",
        "2: error: a.b: the Korean text lacks {n}");
    row("a value that nobody gives", "a.b\t\tB {n}\t비",
        "2: error: a.b: the English text has {n}, which is no parameter");
    // The parameter has no type, which is allowed. The complaint is about the single brace,
    // reported as a value without a name.
    row("a brace that nothing closes", "a.b\tn\t{n} {\t{n}",
        "2: error: a.b: the English text has {}, which is no parameter");
    row("unknown type", "a.b\tn:date\t{n}\t{n}",
        "2: error: a.b: 'n:date' is no parameter such as `name`, `count:int` or `share:real`");
    row("text and namespace", "a.b\t\tB\t비\na.b.c\t\tC\t시",
        "3: error: a.b.c: a.b is a text itself");
}

void TestTexts::invalidTableFailsBuild() {
    QFETCH(QByteArray, rows);
    QFETCH(QByteArray, message);
    QTemporaryDir folder;
    QFile table(folder.filePath("texts.tsv"));
    QVERIFY(table.open(QFile::WriteOnly));
    table.write("key\tparameters\ten\tko\n" + rows + "\n");
    // Writes the buffered rows to the disk before the generator reads them.
    table.close();
    QProcess generator;
    generator.start("python3",
        {QT_TESTCASE_SOURCEDIR "/../app/l10n/generate.py", table.fileName(), folder.path()});
    // -1 waits without a time limit.
    QVERIFY(generator.waitForFinished(-1));
    const QByteArray said = generator.readAllStandardError().trimmed();
    // The generator puts the path of the table before the line number, as compilers do. For a
    // sound table it must print nothing at all.
    QCOMPARE(said, message.isEmpty() ? message : table.fileName().toUtf8() + ":" + message);
    QCOMPARE(generator.exitCode() == 0, message.isEmpty());
    // After an error there must be no header either, or a build could go on with it.
    QCOMPARE(QFile::exists(folder.filePath("text_groups.h")), message.isEmpty());
}

// The pages consist of a plain QtObject, so an application without a GUI is enough.
QTEST_GUILESS_MAIN(TestTexts)
#include "test_texts.moc"
