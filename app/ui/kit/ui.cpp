#include "ui.h"
#include "common_texts.h"
#include "data/http/api_failure.h"

void Ui::warn(std::exception_ptr failure, const QString &failed) const {
    warn(mayBeDone(failure) ? CommonTexts(texts).unanswered() : failed);
}
