#include "word_repository.h"

Task<WordResponse> WordRepository::create(CreateWordRequest word) {
    const auto made = co_await api_.wordController().create(api_.language(), word);
    emit added(made);
    co_return made;
}

Task<WordResponse> WordRepository::update(QString id, UpdateWordRequest changes) {
    const auto word = co_await known(*this, id, api_.wordController().update1(id, api_.language(), changes));
    emit changed(word);
    co_return word;
}

Task<WordResponse> WordRepository::setMastered(QString id, bool mastered) {
    const auto word = co_await known(*this, id, api_.wordController().setMastered(id, api_.language(), {mastered}));
    emit changed(word);
    co_return word;
}

Task<> WordRepository::remove(QString id) {
    co_await known(*this, id, api_.wordController().delete_(id));
    emit removed(id);
}
