/*
 * Combines scanning, word lookup, profiles and the assistant into one state for the page and
 * passes commands to whichever of them is in charge. Changes in the connected parts lead to
 * `read`, which gathers a fresh `GameOcrStatus` and derives the whole state. An active profile
 * takes precedence over the single screen region when recognition is toggled or a picture is read
 * at once. The other parts come from the session, while the scan controller belongs to this page.
 */
#include "game_ocr_screen.h"
#include "features/ai/choices/ai_chat_settings.h"
#include "features/ai/setup/ai_setup.h"
#include "features/game_ocr/assistant/picture_consent.h"
#include "session.h"

GameOcrScreen::GameOcrScreen(Session &session, const QString &term)
    : ViewModel(Ready),
      session_(session),
      setup_(session.service<AiSetup>()),
      settings_(session.service<GameOcrSettings>()),
      vocabulary_(session.service<GameVocabularyController>()),
      profiles_(session.service<GameProfileController>()),
      scan_(session.service<GameOcrBridge>()) {
    for (const AnySetting *setting : std::initializer_list<AnySetting *>{
             &settings_.unregisteredFirst, &settings_.showRegionResults})
        connect(setting, &AnySetting::changed, this, &GameOcrScreen::read);
    for (const ViewModel *shown :
        std::initializer_list<ViewModel *>{&scan_, &vocabulary_, &profiles_})
        connect(shown, &ViewModel::changed, this, &GameOcrScreen::read);
    connect(&vocabulary_.assistant(), &GameAiOcr::changed, this, &GameOcrScreen::read);
    connect(&setup_, &AiSetup::changed, this, &GameOcrScreen::read);
    session.service<GameOcrBridge>().prepare().detach();
    read();
    if (!term.isEmpty()) vocabulary_.textFilter().lookUp(term);
}

GameOcrStatus GameOcrScreen::status() const {
    const GameAiOcr &assistant = vocabulary_.assistant();
    const GameProfileState &profile = profiles_.state();
    const GameScanState &scan = scan_.state();
    const bool hasProfile = profiles_.isActive();
    // `all_of` is true for an empty list, so a profile without results is ruled out first and
    // doesn't count as having no text.
    const bool isProfileEmpty =
        !profile.results.isEmpty() && std::ranges::all_of(profile.results, &CapturedText::isRead);
    // With a profile, `isLive` and `isAsking` come from the profile alone, so a region scan beside
    // it doesn't count. Designated initializers must keep the order of the struct's fields.
    return {.hasProfile = hasProfile,
        .isPreparing = profile.loading,
        .isHostBusy = scan_.busy(),
        .isLive = hasProfile ? profile.running : scan.running || assistant.isRunning(),
        .isAsking = hasProfile ? profile.isAsking : assistant.isRecognizing(),
        .canAsk = setup_.pictureGate() == AssistantGate::Chat,
        .asksByItself = assistant.isOn(),
        .hasPicture = scan.imported || scan.hasRegion,
        .isReadable = scan.readable,
        .isTextMissing = hasProfile ? isProfileEmpty : scan.note() == GameNote::Empty,
        .profileNote = profile.note(),
        .assistantNote = noteOf(assistant.code()),
        .hostNote = scan.note(),
        .lookupNote = vocabulary_.note()};
}

void GameOcrScreen::read() {
    auto &ai = session_.service<AiChatSettings>();
    const AiProvider provider = ai.provider.value();
    const GameTranslation &translation = vocabulary_.translation();
    const GameAiOcr &assistant = vocabulary_.assistant();
    const GameOcrStatus status = this->status();
    // Translating depends on `gate` and reading pictures on `pictureGate`, so one can be offered
    // while the other is not.
    const GameOcrScreenState next{.note = status.note(),
        .wordsNote = status.wordsNote(),
        .unregisteredFirst = settings_.unregisteredFirst.value(),
        .showsRegions = settings_.showRegionResults.value(),
        .isLive = status.isLive,
        .isLocked = status.isLocked(),
        .provider = labelOf(provider),
        .vendor = vendorOf(provider),
        .canTranslate = setup_.gate() == AssistantGate::Chat,
        .translates = translation.isOn(),
        .translator = labelOf(ai.selectedModel()),
        .canRead = status.canAsk,
        .reads = assistant.isOn(),
        .reader = labelOf(smallModel(provider)),
        .isAsked = status.isAsked(),
        .isRecognizing = assistant.isRunning(),
        .askBlock = status.askBlock()};
    // Many signals lead here, often without a visible difference; equal states are not published
    // again.
    if (next != state_) publish(next);
}

void GameOcrScreen::toggleRecognition() {
    GameAiOcr &assistant = vocabulary_.assistant();
    // Without a profile, what is running is stopped before the selected method is looked at, so a
    // scan can be stopped even if the assistant has been switched on since. Only when nothing runs
    // does `isOn` choose what to start, and the assistant needs a region first.
    if (profiles_.isActive()) profiles_.state().running ? profiles_.stop() : profiles_.start();
    else if (assistant.isRunning()) assistant.stop();
    else if (scan_.state().running) scan_.stop();
    else if (!assistant.isOn()) scan_.start();
    else if (scan_.state().hasRegion) assistant.start();
    else scan_.note("region_required");
}

void GameOcrScreen::readNow() {
    if (profiles_.isActive()) profiles_.readNow();
    else if (scan_.state().hasRegion) vocabulary_.assistant().readOnce(true);
    else scan_.note("region_required");
}

/// If recognition is running, it continues with the new method.
void GameOcrScreen::setReadByAssistant(bool on) {
    const bool live = status().isLive;
    // The first toggle stops what is running. The second is queued, so it runs from the event loop
    // after this call and decides by the state it finds then.
    if (live) toggleRecognition();
    vocabulary_.assistant().setOn(on);
    if (live)
        QMetaObject::invokeMethod(this, &GameOcrScreen::toggleRecognition, Qt::QueuedConnection);
}

Task<> GameOcrScreen::askAssistant() {
    // Both are noted before the question, because results can arrive while the coroutine waits: if
    // the sequence was 7 and is 8 afterwards, nothing is sent.
    const bool imported = scan_.state().imported;
    const int sequence = vocabulary_.state().sequence;
    const bool agreed = co_await agreeToSendPicture(session_);
    // The text has not changed since the question.
    if (agreed && !scan_.state().running && sequence == vocabulary_.state().sequence &&
        imported == scan_.state().imported)
        vocabulary_.assistant().readOnce(!imported);
}
