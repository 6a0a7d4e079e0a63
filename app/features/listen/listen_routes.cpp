#include "listen_cards.h"
#include "listen_session.h"
#include "routes.h"
#include "session.h"

/// The session that the learner hears. Another one ends it; the end of its page need not.
struct Heard {
    std::shared_ptr<ListenSession> session;
};

/// Lets a page share a session with the learner's ears. Where nothing was heard yet, nothing will
/// be after the page has closed.
struct ListenSeat : QObject {
    ListenSeat(std::shared_ptr<ListenSession> session, bool lasting)
        : session(std::move(session)), lasting(lasting) {}
    ~ListenSeat() override {
        if (!lasting || !session->underWay()) session->stopSession();
    }
    const std::shared_ptr<ListenSession> session;
    const bool lasting;
};

static PageModel listenTo(App &app, ListenSession::Source cards, bool lasting) {
    auto &heard = app.session->service<Heard>().session;
    if (heard) heard->stopSession();
    heard = std::make_shared<ListenSession>(app.voice, app.settings, std::move(cards));
    // nobody could silence it where the learner signs in
    QObject::connect(app.session.get(), &Session::suspended, heard.get(), &ListenSession::pause);
    PageModel seat = std::make_unique<ListenSeat>(heard, lasting);
    seat.model = heard.get();
    return seat;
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
