#pragma once
#include "core/json/wire_names.h"
#include <QList>

/// Providers of language models. Learners use their own API keys. Stored under these names.
enum class AiProvider { openai, claude };
WIRE_NAMES(AiProvider, "openai", "claude")

/// Model IDs of the providers, also used for storage. The cheapest model of each comes first, then
/// the default.
enum class AiModel { openaiLuna, openaiTerra, openaiSol, claudeHaiku, claudeSonnet, claudeOpus };
WIRE_NAMES(AiModel, "gpt-6-luna", "gpt-6.1-terra", "gpt-6.2-sol", "claude-haiku-5-5",
    "claude-sonnet-5-5", "claude-opus-5-5")

QString labelOf(AiProvider provider);
/// The company behind the provider.
QString vendorOf(AiProvider provider);
QString labelOf(AiModel model);
AiProvider providerOf(AiModel model);
QList<AiModel> chatModels(AiProvider provider);
/// For scans, images and checking API keys.
AiModel smallModel(AiProvider provider);

/// Parses a stored name. Unknown ones become the default.
AiProvider providerNamed(const QString &name);
AiModel modelNamed(AiProvider provider, const QString &name);
