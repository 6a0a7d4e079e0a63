// Opening long conversations, moving the mouse over them, and storing one more message.
#include "config/preferences.h"
#include "features/assistant/assistant_view_model.h"
#include "features/assistant/ready_to_ask.h"
#include "features/assistant/turn_rows.h"
#include "measure.h"
#include "session.h"

class Bench {
public:
    Bench() : learner_(server_) {
        server_.addAccount("many@example.com", "kotoba42", 0);
        if (!learner_.comeIn("many@example.com", "kotoba42")) qFatal("Nobody could sign in");
        readyToAsk(learner_);
        talk("none", 0);
        talk("short", 10);
        talk("long", 300);
        talk("endless", 2, 25000);
    }

    /// Milliseconds until the conversation is displayed, and back to an empty one.
    double open(const QString &key) {
        auto &assistant = learner_.app->session->service<AssistantViewModel>();
        learner_.app->router.go("/assistant");
        return quickest([&] {
            assistant.open(key);
            learner_.window.grabWindow();
            assistant.open("none");
            learner_.window.grabWindow();
        });
    }

    /// Milliseconds for a mouse move, with all messages loaded.
    double movePointer(const QString &key) {
        auto &assistant = learner_.app->session->service<AssistantViewModel>();
        assistant.open(key);
        for (int rows = -1; rows != assistant.rows()->rowCount();) {
            rows = assistant.rows()->rowCount();
            assistant.showOlder();
            learner_.window.grabWindow();
        }
        QTest::qWait(100);  // for the last layout
        int x = 500;
        return quickest([&] { QTest::mouseMove(&learner_.window, {++x, 400}); });
    }

    /// The number of stored entries that one more message changes.
    qsizetype addOne() {
        const auto keys = [this] {
            const auto all = learner_.app->platform.preferences->keys("ai_chat_pages_v4:");
            return QSet(all.begin(), all.end());
        };
        const auto before = keys();
        store()
            .save("long",
                store().load("long") << newMessage(ChatRole::user, "long", {TextBlock{"?"}}))
            .detach();
        return (keys() - before).size();
    }

private:
    ChatSessionStore &store() { return learner_.app->session->service<ChatSessionStore>(); }
    void talk(const QString &key, int messages, int paragraphs = 20) {
        QList<ChatMessage> rows;
        for (int i = 0; i < messages / 2; ++i) {
            rows += newMessage(ChatRole::user, key,
                {TextBlock{QString("%1と%2は何が違いますか？").arg(i).arg(i + 1)}});
            rows += newMessage(ChatRole::assistant, key,
                {TextBlock{QString("**猫** is a cat, and 犬 is a dog.\n\n- ねこ\n- いぬ\n\n")
                        .repeated(paragraphs)}});
        }
        store().ensureSession(key, ChatScopeKind::general, key);
        store().save(key, rows).detach();
    }
    DevServer server_;
    Learner learner_;
};

int main(int count, char **arguments) {
    QGuiApplication program(count, arguments);
    Bench bench;
    const double few = bench.open("short"), many = bench.open("long");
    const Measurement ten = {"one of 10 messages", few};
    compare({"Opening a conversation of 300 messages", many}, ten, 2.5);
    compare({"Opening one with a reply of a million letters", bench.open("endless")}, ten, 5);
    compare({"Moving the mouse over 300 messages", bench.movePointer("long")}, pageOfText(), 0.2);
    limit("Entries of the preferences that one more message there changes:", double(bench.addOne()),
        40);
}
