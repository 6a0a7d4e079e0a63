#pragma once
#include "ask_ai.h"
#include "kanji_cards.h"
#include "kit.h"
#include "native/handwriting/stroke_recognizer.h"
#include "ui/voice/read_aloud.h"
#include "ui/writing/handwriting_model.h"
#include "ui/writing/writing_practice.h"

/// What words and sentences offer on every screen: their kanji, a voice, practice in writing, and the assistant.
struct Cards {
    Cards(AppEngine &engine, QueltaApiClient &api, Router &router, const Texts &texts, Notices &notices, ReportSheets &reports, ReadAloudPlayer &voice, AskAi::Prefill prefill)
        : kanji(api, router, reports, texts), readAloud(voice, notices, texts), practice(api, router, notices, texts), askAi(assistant, prefill, router, texts) {
        engine.provide(kanji);
        engine.provide(readAloud);
        engine.provide(practice);
        engine.provide(handwriting);
        engine.provide(askAi);
    }
    StrokeRecognizer recognizer;
    AssistantOff assistant;
    KanjiCards kanji;
    ReadAloud readAloud;
    WritingPractice practice;
    HandwritingModelReady handwriting{recognizer};
    AskAi askAi;
};
