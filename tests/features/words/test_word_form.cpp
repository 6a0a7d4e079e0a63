#include "stage.h"
#include "core/convert.h"
#include "core/json/codec.h"
#include "data/api/words_api.h"
#include "features/words/form/word_draft.h"
#include "word_form_texts.h"
#include <QClipboard>

class TestWordForm : public QObject {
    Q_OBJECT
private slots:
    void init();
    void submitsValues();
    void keepsLinesOfNotes();
    void requestHasEveryField();
    void newerVersionKeepsAdditions_data();
    void newerVersionKeepsAdditions();
    void newerVersionKeepsWhatWasTakenBack();
    void requiresEntryReadingAndMeaning();
    void validatesLengths();
    void countsGraphemes_data();
    void countsGraphemes();
    void savedTextMayBeTooLong();

private:
    void write(const char *field, const QString &text) {
        stage_->press(field);
        QTest::keySequence(&stage_->window, QKeySequence::SelectAll);
        stage_->type(text);
    }
    void submit() { QMetaObject::invokeMethod(stage_->item.get(), "submit"); }
    bool says(const char *property) const { return stage_->item->property(property).toBool(); }
    QStringList errors() const {
        QStringList found;
        QList<QQuickItem *> items{stage_->item.get()};
        for (qsizetype i = 0; i < items.size(); ++i) {
            if (items[i]->property("isError").isValid() && items[i]->isVisible())
                found += items[i]->property("text").toString();
            items += items[i]->childItems();
        }
        return found;
    }

    const WordFormValues taberu_{.dictionaryEntryId = "e1",
        .term = "食べる",
        .reading = "たべる",
        .meaning = "to eat",
        .tags = {"food"},
        .notes = "often",
        .jlptLevel = 5};
    std::unique_ptr<Stage> stage_;
    QList<WordFormValues> taken_;
};

void TestWordForm::init() {
    failOnWarnings();
    taken_.clear();
    stage_ =
        std::make_unique<Stage>("import Quelta.Words.Form\nWordForm { width: 600; height: 600 }");
    stage_->texts.setLocale(AppLocale::en);
    stage_->item->setProperty("initial", QVariant::fromValue(taberu_));
    auto *draft = stage_->item->findChild<WordDraft *>();
    connect(
        draft, &WordDraft::submitted, this, [this](const WordFormValues &word) { taken_ += word; });
}

void TestWordForm::keepsLinesOfNotes() {
    QGuiApplication::clipboard()->setText("seen in a song\nand in a film");
    write("word-form-notes-input", "");
    QTest::keySequence(&stage_->window, QKeySequence::Paste);
    QTest::keyClick(&stage_->window, Qt::Key_Return, Qt::ShiftModifier);
    stage_->type("twice");
    QTest::keyClick(&stage_->window, Qt::Key_Return);
    QCOMPARE(taken_.size(), 1);
    QCOMPARE(taken_[0].notes, "seen in a song\nand in a film\ntwice");
}

void TestWordForm::requestHasEveryField() {
    const Json form = encode(taberu_), request = encode(convert<CreateWordRequest>(taberu_));
    for (const auto &[field, value] : form.items())
        QVERIFY2(request.value(field, Json()) == value, field.c_str());
}

void TestWordForm::submitsValues() {
    QVERIFY(!says("dirty"));
    write("word-form-reading-input", "taben");  // the final n may begin a syllable
    QVERIFY(says("dirty"));
    write("word-form-meaning-input", "  to dine ");
    submit();
    WordFormValues expected = taberu_;
    expected.reading = "たべん";
    expected.meaning = "to dine";
    QCOMPARE(taken_, QList{expected});
}

void TestWordForm::newerVersionKeepsAdditions_data() {
    QTest::addColumn<QString>("before");
    QTest::addColumn<QString>("mine");
    QTest::addColumn<QString>("theirs");
    QTest::addColumn<QString>("notes");
    QTest::newRow("both added") << "a" << "a, mine" << "a, theirs" << "a, theirs, mine";
    QTest::newRow("both began") << "" << "mine" << "theirs" << "theirs mine";
    QTest::newRow("only they") << "a" << "a" << "theirs" << "theirs";
    QTest::newRow("only here") << "a" << "a, mine" << "a" << "a, mine";
    QTest::newRow("saved here") << "a" << "a, mine " << "a, mine" << "a, mine";
    QTest::newRow("written anew here") << "a" << "mine" << "a, theirs" << "a, theirs mine";
    QTest::newRow("both wrote anew") << "a" << "mine" << "theirs" << "theirs mine";
    QTest::newRow("deleted here") << "a" << "" << "a, theirs" << "a, theirs";
    QTest::newRow("deleted there") << "a" << "a, mine" << "" << "a, mine";
    QTest::newRow("only deleted there") << "a" << "a" << "" << "";
}

void TestWordForm::newerVersionKeepsAdditions() {
    QFETCH(QString, before);
    QFETCH(QString, mine);
    QFETCH(QString, theirs);
    WordDraft draft;
    draft.start({.tags = {"old", "gone"}, .notes = before});
    draft.write({.meaning = "mine", .tags = {"old", "gone", "mine"}, .notes = mine});
    draft.rebase({.reading = "theirs", .tags = {"old", "theirs"}, .notes = theirs});
    QTEST(draft.values().notes, "notes");
    QCOMPARE(draft.values().tags, (QStringList{"old", "mine", "theirs"}));
    QCOMPARE(draft.values().meaning, "mine");
    QCOMPARE(draft.values().reading, "theirs");
}

/// Two edits got no answer. The first one was saved.
void TestWordForm::newerVersionKeepsWhatWasTakenBack() {
    WordDraft draft;
    draft.start({.meaning = "cat"});
    for (const char *meaning : {"tomcat", "kitten"}) {
        draft.write({.meaning = meaning});
        draft.submit();
    }
    draft.write({.meaning = "cat"});
    draft.rebase({.meaning = "tomcat"});
    QCOMPARE(draft.values().meaning, "cat");
    QVERIFY(draft.dirty());
}

void TestWordForm::requiresEntryReadingAndMeaning() {
    QVERIFY(says("canSubmit"));
    for (const char *field : {"word-form-reading-input", "word-form-meaning-input"}) {
        write(field, " ");
        QVERIFY(!says("canSubmit"));
        stage_->compose("물");  // the click on the button commits the composition
        QVERIFY(says("canSubmit"));
        stage_->compose({}, "물");
    }
    WordFormValues loose = taberu_;
    loose.dictionaryEntryId.clear();
    loose.term.clear();
    stage_->item->setProperty("initial", QVariant::fromValue(loose));
    QVERIFY(!says("canSubmit"));
    QCOMPARE(errors(), QStringList{WordFormTexts(stage_->texts).termHint()});
    submit();
    QVERIFY(taken_.isEmpty());
}

void TestWordForm::validatesLengths() {
    WordFormValues wordy = taberu_;
    wordy.meaning = QString(101, 'm');
    wordy.notes = QString(501, 'n');
    stage_->item->findChild<WordDraft *>()->write(wordy);
    submit();
    QCOMPARE(errors(),
        QStringList({"Must be 100 characters or fewer.", "Must be 500 characters or fewer."}));
    write("word-form-meaning-input", "short");
    QCOMPARE(errors(), QStringList({"Must be 500 characters or fewer."}));
    QVERIFY(taken_.isEmpty());
}

void TestWordForm::countsGraphemes_data() {
    QTest::addColumn<QString>("meaning");
    QTest::addColumn<bool>("fits");
    QTest::newRow("100 letters and blanks around them") << " " + QString(100, 'm') + "  " << true;
    QTest::newRow("100 families") << QString("👨‍👩‍👧").repeated(100) << true;
    QTest::newRow("101 accents") << QString("e\u0301").repeated(101) << false;
}

void TestWordForm::countsGraphemes() {
    QFETCH(QString, meaning);
    WordFormValues word = taberu_;
    word.meaning = meaning;
    stage_->item->findChild<WordDraft *>()->write(word);
    submit();
    QTEST(!taken_.isEmpty(), "fits");
}

void TestWordForm::savedTextMayBeTooLong() {
    WordFormValues word = taberu_;
    word.meaning = QString(101, 'm') + ' ';
    stage_->item->setProperty("initial", QVariant::fromValue(word));
    write("word-form-notes-input", "rare");
    submit();
    QCOMPARE(taken_.size(), 1);
    QCOMPARE(taken_[0].notes, "rare");
}

QTEST_MAIN(TestWordForm)
#include "test_word_form.moc"
