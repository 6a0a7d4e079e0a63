#pragma once
#include "ask_ai.h"
#include "handwriting/stroke_recognizer.h"
#include "kanji_cards.h"
#include "kit.h"
#include "ui/reports/report_sheets.h"
#include "ui/voice/read_aloud.h"
#include "ui/writing/handwriting_model.h"
#include "ui/writing/writing_practice.h"

/// Services of the cards for words and sentences: kanji details, reading aloud, handwriting
/// practice, and the assistant.
struct Cards {
    Cards(AppEngine &engine, const std::unique_ptr<Session> &session, QueltaApiClient &api,
        ReportSheets &reports, ReadAloudPlayer &voice, const Ui &ui)
        : kanji(api, reports, ui), readAloud(voice, ui), practice(api, ui), askAi(session, ui) {
        engine.provide(reports);
        engine.provide(kanji);
        engine.provide(readAloud);
        engine.provide(practice);
        engine.provide(handwriting);
        engine.provide(askAi);
    }
    StrokeRecognizer recognizer;
    KanjiCards kanji;
    ReadAloud readAloud;
    WritingPractice practice;
    HandwritingModelReady handwriting{recognizer};
    AskAi askAi;
};
