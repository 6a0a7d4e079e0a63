#pragma once
#include <cstddef>
#include <cstdint>

// Declarations for VOICEVOX CORE, which is loaded at run time. The four option structs replace
// those of its header, and may need to be adjusted to the real library.
struct VoicevoxOnnxruntime;
struct OpenJtalkRc;
struct VoicevoxSynthesizer;
struct VoicevoxVoiceModelFile;
struct VoicevoxLoadOnnxruntimeOptions {
    const char *filename;
};
struct VoicevoxInitializeOptions {
    int32_t acceleration;
    uint16_t threads;
};
struct VoicevoxLoadVoiceModelOptions {
    int32_t whenLoaded;
};
struct VoicevoxTtsOptions {
    bool questionsRise;
};

using VoicevoxResult = int32_t;  // 0 for success

#define VOICEVOX_FUNCTIONS(each)                                                                   \
    each(VoicevoxLoadOnnxruntimeOptions, voicevox_make_default_load_onnxruntime_options, ()) each( \
        VoicevoxResult, voicevox_onnxruntime_load_once,                                            \
        (VoicevoxLoadOnnxruntimeOptions, const VoicevoxOnnxruntime **)) each(VoicevoxResult,       \
        voicevox_open_jtalk_rc_new, (const char *, OpenJtalkRc **))                                \
        each(VoicevoxInitializeOptions, voicevox_make_default_initialize_options, ()) each(        \
            VoicevoxResult, voicevox_synthesizer_new,                                              \
            (const VoicevoxOnnxruntime *, const OpenJtalkRc *, VoicevoxInitializeOptions,          \
                VoicevoxSynthesizer **)) each(VoicevoxResult, voicevox_voice_model_file_open,      \
            (const char *, VoicevoxVoiceModelFile **)) each(VoicevoxLoadVoiceModelOptions,         \
            voicevox_make_default_load_voice_model_options,                                        \
            ()) each(VoicevoxResult, voicevox_synthesizer_load_voice_model,                        \
            (const VoicevoxSynthesizer *, const VoicevoxVoiceModelFile *,                          \
                VoicevoxLoadVoiceModelOptions)) each(VoicevoxTtsOptions,                           \
            voicevox_make_default_tts_options, ()) each(VoicevoxResult, voicevox_synthesizer_tts,  \
            (const VoicevoxSynthesizer *, const char *, uint32_t, VoicevoxTtsOptions, size_t *,    \
                uint8_t **)) each(void, voicevox_wav_free, (uint8_t *))                            \
            each(void, voicevox_synthesizer_delete, (VoicevoxSynthesizer *))                       \
                each(void, voicevox_voice_model_file_delete, (VoicevoxVoiceModelFile *))           \
                    each(void, voicevox_open_jtalk_rc_delete, (OpenJtalkRc *))                     \
                        each(const char *, voicevox_error_result_to_message, (VoicevoxResult))
