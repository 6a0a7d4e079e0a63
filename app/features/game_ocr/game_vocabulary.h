#pragma once
#include "core/rows.h"
#include "core/view_model.h"
#include "domain/game_ocr/game_messages.h"

/// A place in the list of words. From one text to the next the places stay, and only what stands
/// there changes.
struct GameWordPlace {
    VALUE(GameWordPlace)
    QML_ANONYMOUS
    FIELD(QString, place);
    FIELD(GameVocabularyRow, word);
};

/// The words of a game's text, as windows show them.
class GameVocabulary : public ViewModel {
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("")
    Q_PROPERTY(GameVocabularySnapshot state READ state NOTIFY changed FINAL)
    Q_PROPERTY(RowModel *words READ words CONSTANT FINAL)
public:
    const GameVocabularySnapshot &state() const { return state_; }
    RowModel *words() { return &words_; }
    /// Does one of the actions of `GameWordAction` with the words that are shown.
    Q_INVOKABLE void act(
        const QString &action, const QString &id = {}, const QString &bookId = {}) {
        perform({state_.sequence, state_.revision, action, id, ifAny(bookId)});
    }

protected:
    GameVocabulary() : ViewModel(Ready) {}
    virtual void perform(const GameWordAction &action) = 0;
    void show(GameVocabularySnapshot next, const QList<GameVocabularyRow> &words) {
        state_ = std::move(next);
        QList<GameWordPlace> places;
        for (const GameVocabularyRow &word : words)
            places += {QString::number(places.size()), word};
        words_.show(places);
        emit changed();
    }

private:
    GameVocabularySnapshot state_;
    Rows<GameWordPlace> words_{this, &GameWordPlace::place};
};
