#include "core/json/codec.h"
#include "features/assistant/assistant_view_model.h"
#include "features/assistant/conversations/chat_session_store.h"
#include "features/assistant/turn_rows.h"
#include "ready_to_ask.h"

/// Switching between many conversations.
class TestManyConversations : public QObject {
    Q_OBJECT
private slots:
    void searchesRenamesAndContinues();
    void createsOnlyVisibleRows();
    void arrivalsMoveNoRow();
    void findsOldOnesAndReturnsToThem();

private:
    AssistantViewModel &conversation() {
        return learner_->app->session->service<AssistantViewModel>();
    }
    void ask(const QString &question) {
        learner_->type("assistant-composer-input", question);
        learner_->press("assistant-composer-send");
    }
    void openList() {
        learner_->press("assistant-session-list-button");
        learner_->press("assistant-session-category-general");
    }

    DevServer server_{{.writingPause = std::chrono::milliseconds(8)}};
    std::unique_ptr<Learner> learner_;
    QStringList keys_;
};

void TestManyConversations::searchesRenamesAndContinues() {
    learner_ = std::make_unique<Learner>(server_, Demo);
    QVERIFY(learner_->comesTo("/words"));
    readyToAsk(*learner_);
    learner_->app->router.go("/assistant");
    for (int i = 0; i < 10; ++i) {
        if (i) learner_->press("assistant-new-session-button");
        ask(QString("/say Answer %1.").arg(i));
        QVERIFY(waitUntil([&] {
            return conversation().rows()->rowCount() == 2 && !conversation().state().streaming;
        }));
        keys_ += conversation().state().sessionId;
    }
    QCOMPARE(QSet<QString>(keys_.begin(), keys_.end()).size(), 10);

    openList();
    for (const QString &key : keys_) QVERIFY(learner_->sees("assistant-session-row-" + key));
    learner_->press("assistant-session-rename-" + keys_[3]);
    learner_->type("assistant-session-rename-input", "市場");
    learner_->press("assistant-session-rename-save");
    learner_->press("assistant-session-row-" + keys_[3]);
    QTRY_COMPARE(conversation().state().sessionId, keys_[3]);
    QTRY_VERIFY(learner_->find("assistant-composer-input")->hasActiveFocus());
    ask("/slow");  // restarted during the reply
    QVERIFY(waitUntil([&] { return conversation().state().streaming; }));

    learner_->start("/assistant");
    QVERIFY(learner_->comesTo("/assistant"));
    openList();
    learner_->press("assistant-session-row-" + keys_[3]);
    QVERIFY(waitUntil([&] { return conversation().rows()->rowCount() >= 3; }));
    QCOMPARE(conversation().state().title, "市場");
    ask("/say It goes on.");
    QVERIFY(waitUntil([&] {
        return conversation().rows()->rowCount() >= 5 && !conversation().state().streaming;
    }));
}

static QByteArray archived(const std::string &key, int minutesAgo) {
    const ChatMessage question =
        newMessage(ChatRole::user, QString::fromStdString(key), {TextBlock{"?"}});
    return jsonBytes({{"sessionKey", key}, {"title", key}, {"titleOrigin", "manual"},
        {"scope", "general"}, {"scopeEntityId", nullptr},
        {"updatedAt", encode(DateTime(momentNow() - std::chrono::minutes(minutesAgo)))},
        {"responseLanguage", "en"},
        {"messages", Json::array({chatMessageToPlainJson(question, {})})}});
}

/// The keyboard reaches the others.
void TestManyConversations::createsOnlyVisibleRows() {
    server_.addAccount("many@example.com", "kotoba42", 0);
    learner_.reset();
    learner_ = std::make_unique<Learner>(server_);
    QVERIFY(learner_->comeIn("many@example.com", "kotoba42"));
    auto &store = readyToAsk(*learner_).service<ChatSessionStore>();
    QList<QByteArray> all;
    for (int i = 0; i < 299; ++i) all += archived("general:" + std::to_string(i), i);
    const auto age = momentNow() - DateTime::fromText("2021-12-24T12:00")->moment();
    all +=
        archived("general:299", int(std::chrono::duration_cast<std::chrono::minutes>(age).count()));
    resultOf(store.merge(all));
    learner_->app->router.go("/assistant");
    openList();
    learner_->pressKey(Qt::Key_Home);
    QVERIFY(learner_->sees("assistant-session-row-general:0"));
    QVERIFY(!learner_->find("assistant-session-row-general:100"));

    learner_->pressKey(Qt::Key_End);
    QVERIFY(learner_->sees("assistant-session-row-general:299"));
    for (const auto &[locale, date] :
        {std::pair(AppLocale::en, "Dec 24, 2021"), {AppLocale::ko, "2021년 12월 24일"}}) {
        learner_->app->texts.setLocale(locale);
        const QString about = QAccessible::queryAccessibleInterface(
            learner_->find("assistant-session-row-general:299"))
                                  ->text(QAccessible::Description);
        QVERIFY2(about.endsWith(date), qPrintable(about));
    }
    learner_->pressKey(Qt::Key_Home);
    const auto isReached = [this](int row) {
        return learner_->window.activeFocusItem()->objectName() ==
            "assistant-session-row-general:" + QString::number(row);
    };
    QTRY_VERIFY(isReached(0));
    for (int i = 0; i < 20; ++i) learner_->pressKey(Qt::Key_Down);
    QTRY_VERIFY(isReached(20));
    learner_->pressKey(Qt::Key_Tab);
    learner_->pressKey(Qt::Key_Return);
    learner_->type("assistant-session-rename-input", "市場");
    learner_->press("assistant-session-rename-save");
    QVERIFY(learner_->reads("assistant-session-row-general:20", "市場"));
    learner_->pressKey(Qt::Key_Up);
    learner_->pressKey(Qt::Key_Return);
    QTRY_COMPARE(conversation().state().sessionId, "general:19");
}

/// The learner is about to press a row.
void TestManyConversations::arrivalsMoveNoRow() {
    auto &store = learner_->app->session->service<ChatSessionStore>();
    openList();
    learner_->pressKey(Qt::Key_Home);
    const auto placeOf = [this](const QString &row) {
        const QQuickItem *item = learner_->find("assistant-session-row-" + row);
        return item ? item->mapToScene({0, 0}).y() : -1;
    };
    QVERIFY(learner_->sees("assistant-session-row-general:3"));
    const double before = placeOf("general:3");
    resultOf(store.merge({archived("newest", 0), archived("between", 2), archived("oldest", 999)}));
    learner_->window.grabWindow();
    QCOMPARE(placeOf("general:3"), before);
    QVERIFY(!learner_->find("assistant-session-row-newest"));

    const QPointF at(500, before);
    QWheelEvent up(at, learner_->window.mapToGlobal(at), {}, {0, 120}, Qt::NoButton, Qt::NoModifier,
        Qt::NoScrollPhase, false);
    QCoreApplication::sendEvent(&learner_->window, &up);
    QVERIFY(learner_->sees("assistant-session-row-newest"));
    QVERIFY(learner_->sees("assistant-session-row-between"));
    learner_->pressKey(Qt::Key_End);
    QVERIFY(learner_->sees("assistant-session-row-oldest"));
}

void TestManyConversations::findsOldOnesAndReturnsToThem() {
    learner_->pressKey(Qt::Key_Escape);
    learner_->pressKey(Qt::Key_Escape);
    learner_->press("assistant-session-list-button");
    learner_->type("sheet-search", "GENERAL:2000");
    QVERIFY(learner_->sees("sheet-search-empty"));
    learner_->type("sheet-search", "GENERAL:20");
    QVERIFY(learner_->sees("assistant-session-row-general:209"));
    QVERIFY(!learner_->find("sheet-search-empty"));
    learner_->press("assistant-session-row-general:205");
    QTRY_COMPARE(conversation().state().sessionId, "general:205");
    openList();
    QVERIFY(learner_->sees("assistant-session-row-general:205"));
    learner_->type("sheet-search", "GENERAL:206");
    QCOMPARE(learner_->textOf("sheet-search"), "GENERAL:206");
    learner_->press("assistant-session-row-general:206");
    QTRY_COMPARE(conversation().state().sessionId, "general:206");
}

QTEST_MAIN(TestManyConversations)
#include "test_many_conversations.moc"
