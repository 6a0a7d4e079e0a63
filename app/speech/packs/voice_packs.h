#pragma once
#include "voice_pack.h"

struct Platform;
struct VoiceSettings;

/// The downloadable voices: Japanese characters, and Korean voices for meanings.
struct VoicePacks : QObject {
    VoicePacks(const Platform &platform, VoiceSettings &voices);
    VoicePack characters, korean;
};
