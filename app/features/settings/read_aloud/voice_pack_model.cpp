#include "voice_pack_model.h"
#include "common_texts.h"
#include "dialogs.h"
#include "download_texts.h"
#include "settings_texts.h"
#include "speech/read_aloud_player.h"

VoicePackModel::VoicePackModel(
    VoicePack &pack, Wording wording, ReadAloudPlayer &player, const Ui &ui)
    : ViewModel(Ready), pack_(pack), wording_(std::move(wording)), player_(player), ui_(ui) {
    endsWithPage_ = true;  // a sample does; the pack continues by itself
    connect(&pack, &VoicePack::changed, this, &VoicePackModel::read);
    read();
}

static VoicePackPhase::Value phaseOf(VoicePackStatus status) {
    switch (status) {
    case VoicePackStatus::absent:
    case VoicePackStatus::cancelled: return VoicePackPhase::Absent;
    case VoicePackStatus::downloading: return VoicePackPhase::Downloading;
    case VoicePackStatus::paused: return VoicePackPhase::Paused;
    case VoicePackStatus::ready: return VoicePackPhase::Ready;
    case VoicePackStatus::failed: return VoicePackPhase::Failed;
    }
}

void VoicePackModel::read() {
    change([this](auto &s) { s.phase = phaseOf(pack_.status()), s.progress = pack_.progress(); });
}

Task<> VoicePackModel::askAndInstall() {
    if (wording_.mayInstall && !co_await wording_.mayInstall()) co_return;
    pack_.install();
}

Task<> VoicePackModel::askAndCancel() {
    const DownloadTexts texts(ui_.texts);
    const bool agreed = co_await confirm(ui_.router,
        {.title = texts.cancelTitle(),
            .message = texts.cancelBody(),
            .confirmLabel = texts.cancelConfirm(),
            .destructive = true});
    if (agreed) pack_.cancel();
}

Task<> VoicePackModel::askAndRemove() {
    const SettingsTexts texts(ui_.texts);
    const bool agreed = co_await confirm(ui_.router,
        {.title = wording_.deleteTitle,
            .message = texts.voiceDeleteDesc(),
            .confirmLabel = texts.voiceDelete(),
            .confirmKey = wording_.key + "-delete-confirm",
            .destructive = true});
    if (!agreed) co_return;
    change([](auto &s) { s.deleting = true; });
    if (const auto failure = co_await failureOf(pack_.remove())) emit failed(failure);
    change([](auto &s) { s.deleting = false; });
}

Task<> VoicePackModel::playSample(QString name) {
    const auto voice = pack_.voice();
    if (!voice) co_return ui_.warn(SettingsTexts(ui_.texts).voicePreviewNeedsPack());
    change([&](auto &s) { s.preparing = name; });
    emit player_.needed();
    if (const auto failure = co_await failureOf(
            player_.playSample(voice, name, wording_.sample, closing_.get_token()))) {
        emit failed(failure);
        ui_.warn(CommonTexts(ui_.texts).readAloudFailed());
    }
    if (state().preparing == name) change([](auto &s) { s.preparing.clear(); });
}
