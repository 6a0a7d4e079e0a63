#pragma once
#include "core/json/wire_names.h"
#include <QList>

/// Whom the learner can ask, each with a key of their own. Kept by these names.
enum class AiProvider { openai, claude };
WIRE_NAMES(AiProvider, "openai", "claude")

/// What the providers offer, the cheapest first and the usual one second. They are asked for, and
/// kept, by these names.
enum class AiModel { openaiLuna, openaiTerra, openaiSol, claudeHaiku, claudeSonnet, claudeOpus };
WIRE_NAMES(AiModel, "gpt-6-luna", "gpt-6.1-terra", "gpt-6.2-sol", "claude-haiku-5-5",
    "claude-sonnet-5-5", "claude-opus-5-5")

QString labelOf(AiProvider provider);
/// The company that runs it.
QString vendorOf(AiProvider provider);
QString labelOf(AiModel model);
AiProvider providerOf(AiModel model);
QList<AiModel> chatModels(AiProvider provider);
/// Reads scans and pictures, and tries out keys.
AiModel smallModel(AiProvider provider);

/// Reads a kept name. What this version does not know gives the usual provider or model.
AiProvider providerNamed(const QString &name);
AiModel modelNamed(AiProvider provider, const QString &name);
