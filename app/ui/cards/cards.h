#pragma once
#include "ask_ai.h"
#include "kanji_cards.h"
#include "kit.h"
#include "read_aloud.h"

/// What words and sentences offer on every screen: their kanji, a voice, and the assistant.
struct Cards {
    Cards(AppEngine &engine, QueltaApiClient &api, Router &router, const Texts &texts, Notices &notices, ReportSheets &reports, AskAi::Prefill prefill)
        : kanji(api, router, reports, texts), readAloud(voice, notices, texts), askAi(assistant, prefill, router, texts) {
        engine.provide(kanji);
        engine.provide(readAloud);
        engine.provide(askAi);
    }
    NoVoice voice;
    AssistantOff assistant;
    KanjiCards kanji;
    ReadAloud readAloud;
    AskAi askAi;
};
