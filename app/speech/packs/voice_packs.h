#pragma once
#include "voice_pack.h"

struct Platform;
struct VoiceSettings;

/// The voices that this device can download: characters who speak Japanese, and Korean ones for
/// meanings.
struct VoicePacks : QObject {
    VoicePacks(const Platform &platform, VoiceSettings &voices);
    VoicePack characters, korean;
};
