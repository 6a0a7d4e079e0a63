#include "game_vocabulary_controller.h"
#include "config/settings.h"
#include "game_word_order.h"
#include "session.h"

GameVocabularyController::GameVocabularyController(Session &session)
    : bridge_(session.service<GameOcrBridge>()),
      settings_(session.service<GameOcrSettings>()),
      translation_(session),
      assistant_(session),
      lookup_(session),
      saver_(session),
      books_(session) {
    connect(&bridge_, &GameOcrBridge::read, this, [this](const GameOcrResult &result) {
        result.code == "session_cleared" ? clear() : textFilter_.take(result);
    });
    connect(&bridge_, &GameOcrBridge::stateChanged, this, [this](const GameOcrState &state) {
        if (!assistant_.isRunning()) translation_.setTextAppearing(state.textAppearing);
    });
    connect(
        &assistant_, &GameAiOcr::textAppearing, &translation_, &GameTranslation::setTextAppearing);
    connect(&bridge_, &GameOcrBridge::wordActed, this, &GameVocabularyController::perform);
    connect(&lookup_, &GameWordLookup::begun, &translation_, &GameTranslation::follow);
    connect(&lookup_, &GameWordLookup::reported, this, [this](const QString &code) {
        if (lookup_.phase() == "loading" || lookup_.phase() == "idle") saver_.forgetFailure();
        follow(code);
    });
    connect(&saver_, &GameWordSaver::reported, this, [this](const QString &code) {
        const bool isCleared = code == "saved" && lookup_.rows().isEmpty();
        follow(isCleared ? code_ : code);
    });
    connect(&session.settings.language, &AnySetting::changed, this, [this] {
        if (!lookup_.text().isEmpty()) textFilter_.lookUp(lookup_.text(), true);
    });

    const auto shows = [this](auto *part, auto signal) {
        connect(part, signal, this, &GameVocabularyController::publish);
    };
    shows(&lookup_, &GameWordLookup::registeredFound);
    shows(&saver_, &GameWordSaver::removed);
    shows(&books_, &GameBooks::changed);
    shows(&translation_, &GameTranslation::changed);
    shows(&settings_.wordOrder, &AnySetting::changed);
    shows(&settings_.unregisteredFirst, &AnySetting::changed);
    connect(&assistant_, &GameAiOcr::changed, this, &GameVocabularyController::sendSoon);
}

void GameVocabularyController::follow(const QString &code) {
    code_ = code;
    publish();
}

void GameVocabularyController::clear() {
    assistant_.stop();
    textFilter_.clear();
    lookup_.clear();
}

void GameVocabularyController::perform(const GameWordAction &action) {
    if (action.action == "add")
        saver_.add(action.id, lookup_.entry(action.id), action.bookId.value_or(QString()));
    else if (action.action == "book") books_.choose(action.id);
    else if (action.action == "reloadBooks") books_.load();
    else if (action.action == "retryTranslation") translation_.retry();
    else if (action.action == "retry" && lookup_.phase() != "loading")
        textFilter_.lookUp(lookup_.text(), true);
}

/// Updates the words in all windows.
void GameVocabularyController::publish() {
    GameVocabularySnapshot next{.sequence = textFilter_.sequence(),
        .revision = state().revision + 1,
        .phase = lookup_.phase(),
        .code = saver_.failure().isEmpty() ? code_ : saver_.failure(),
        .sourceText = lookup_.text(),
        .translationStatus = nonEmpty(translation_.status()),
        .rows = lookup_.rows(),
        .books = books_.all(),
        .bookId = books_.chosen(),
        .bookStatus = books_.status(),
        .total = int(lookup_.rows().size())};
    if (next.translationStatus) next.translation = translation_.text();
    for (GameVocabularyRow &row : next.rows) {
        if (row.state == "ready") row.state = saver_.stateOf(row.id);
        if (row.state == "ready" && lookup_.owned().contains(row.id)) row.state = "saved";
    }
    show(next,
        orderGameWords(next.rows, settings_.wordOrder.value(), settings_.unregisteredFirst.value(),
            lookup_.registered()));
    sendSoon();
}

/// Notifies the other windows asynchronously, to keep this one responsive.
void GameVocabularyController::sendSoon() {
    if (!std::exchange(isSendPending_, true))
        QMetaObject::invokeMethod(this, &GameVocabularyController::send, Qt::QueuedConnection);
}

void GameVocabularyController::send() {
    isSendPending_ = false;
    GameVocabularySnapshot words = state();
    // what no signal reports
    if (assistant_.isRecognizing()) words.code = "ai_reading";
    else if (!assistant_.code().isEmpty()) words.code = assistant_.code();
    bridge_.publish(words);
}
