#include "data/repositories/word_repository.h"
#include "listen_cards.h"
#include "listen_session.h"
#include "routes.h"
#include "session.h"

/// The session that media keys control: the one that was played last.
struct CurrentListenSession {
    QPointer<ListenSession> session;
};

static PageModel listenTo(App &app, ListenSession::Source cards) {
    auto made = std::make_unique<ListenSession>(app.voice, *app.settings, std::move(cards));
    ListenSession *const session = made.get();
    auto &current = app.session->service<CurrentListenSession>().session;
    QObject::connect(session, &ListenSession::starting, session, [&current, session] {
        if (current && current != session) current->release();
        current = session;
    });
    const auto &words = app.session->service<WordRepository>();
    QObject::connect(&words, &WordRepository::copied, session, &ListenSession::update);
    QObject::connect(&words, &WordRepository::changed, session,
        [session](const WordResponse &word) { session->update(word.id, word); });
    QObject::connect(&words, &WordRepository::removed, session, &ListenSession::remove);
    // nobody may listen from the sign-in page
    QObject::connect(app.session.get(), &Session::suspended, session, &ListenSession::release);
    return made;
}

static PageModel listenToWords(App &app, const Location &at) {
    const PracticeScope scope{at.query.queryItemValue("wordbookId", QUrl::FullyDecoded)};
    return listenTo(app, [&session = *app.session, scope](QObject &owner) {
        return randomListenCards(owner, session, scope);
    });
}

static PageModel listenToQuiz(App &app, const Location &at) {
    const auto replay = at.extra.value<ListenReplay>();
    return listenTo(app, [&session = *app.session, replay](QObject &owner) {
        return replayedListenCards(owner, session, replay);
    });
}

RouteTable listenRoutes() {
    return {
        {"/words/listen", "Listen/ListenPage", listenToWords},
        {"/quiz/listen", "Listen/ListenPage", listenToQuiz, Page::Above},
    };
}
