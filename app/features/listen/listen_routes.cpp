#include "listen_cards.h"
#include "listen_session.h"
#include "routes.h"
#include "session.h"

/// The current listening session. It may continue after its page has closed; starting another one
/// ends it.
struct CurrentListenSession {
    std::shared_ptr<ListenSession> session;
};

/// Shares the ownership of a session between its page and `CurrentListenSession`. A session that
/// has not started is deleted with its page.
struct ListenSessionOwner : QObject {
    ListenSessionOwner(std::shared_ptr<ListenSession> session, bool lasting)
        : session(std::move(session)), lasting(lasting) {}
    ~ListenSessionOwner() override {
        if (!lasting || !session->underWay()) session->stopSession();
    }
    const std::shared_ptr<ListenSession> session;
    const bool lasting;
};

static PageModel listenTo(App &app, ListenSession::Source cards, bool lasting) {
    auto &current = app.session->service<CurrentListenSession>().session;
    if (current) current->stopSession();
    current = std::make_shared<ListenSession>(app.voice, *app.settings, std::move(cards));
    // the sign-in page has no controls for it
    QObject::connect(app.session.get(), &Session::suspended, current.get(), &ListenSession::pause);
    PageModel owner = std::make_unique<ListenSessionOwner>(current, lasting);
    owner.model = current.get();
    return owner;
}

static PageModel listenToWords(App &app, const Location &at) {
    const PracticeScope scope{at.query.queryItemValue("wordbookId", QUrl::FullyDecoded)};
    return listenTo(
        app,
        [&session = *app.session, scope](
            QObject &owner) { return randomListenCards(owner, session, scope); },
        true);
}

static PageModel listenToQuiz(App &app, const Location &at) {
    const auto replay = at.extra.value<ListenReplay>();
    return listenTo(
        app,
        [&session = *app.session, replay](
            QObject &owner) { return replayedListenCards(owner, session, replay); },
        false);
}

RouteTable listenRoutes() {
    return {
        {"/words/listen", "Listen/ListenPage", listenToWords},
        {"/quiz/listen", "Listen/ListenPage", listenToQuiz, Page::Above},
    };
}
