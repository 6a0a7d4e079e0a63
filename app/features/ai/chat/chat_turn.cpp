#include "chat_turn.h"

QString missingAttachmentNote(const std::optional<QString> &fileName) {
    return fileName ? "[The attached file \"" + *fileName + "\" is no longer available on this device.]"
                    : "[An attached image is no longer available on this device.]";
}
