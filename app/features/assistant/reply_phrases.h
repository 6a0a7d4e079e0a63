#pragma once
#include <QString>

/// Texts that the application adds to replies. They aren't in the text table, since replies may
/// also be in Japanese.
struct ReplyPhrases {
    const QString language;  // "ko", "en" or "ja"

    /// For a reply that proposes changes without any text.
    QString reviewChanges() const {
        return in("아래 변경 내용을 확인해주세요.", "変更内容を確認してください。",
            "Review the proposed changes below.");
    }
    QString changesCancelled() const {
        return in("변경을 취소했어요. 실행한 작업은 없어요.",
            "変更を取り消しました。何も実行していません。",
            "Changes cancelled. No actions were run.");
    }
    /// Of those that another device was to decide on, and may have made already.
    QString changesGivenUp() const {
        return in("이 기기에서는 변경을 취소했어요. 다른 기기에서 이미 실행한 변경은 그대로예요.",
            "この端末では変更を取り消しました。他の端末で実行済みの変更は、そのままです。",
            "Changes discarded here. Any that your other device has already made stay.");
    }
    QString changesInterrupted() const {
        return in("변경하는 중에 Quelta가 종료됐어요. ‘?’로 표시된 변경은 확인해주세요.",
            "変更の途中でQueltaが終了しました。「?」の付いた変更は、ご確認ください。",
            "Quelta was closed while it made these changes. Please check those marked “?”.");
    }
    QString changesDone(int done, int failed, int notRun) const {
        return in("완료 %1 · 실패 %2 · 미실행 %3", "完了 %1 · 失敗 %2 · 未実行 %3",
            "Completed %1 · Failed %2 · Not run %3")
            .arg(done)
            .arg(failed)
            .arg(notRun);
    }
    QString changesToCheck(int unknown) const {
        return in("확인 필요 %1", "要確認 %1", "To check %1").arg(unknown);
    }

    // Why a change wasn't applied
    QString noAnswer() const {
        return in("(응답을 받지 못했어요. 변경됐는지 확인해주세요)",
            "(応答がありませんでした。変更されたかご確認ください)",
            "(no answer came; please check whether it was changed)");
    }
    QString wordbookExists() const {
        return in("(같은 이름의 단어장이 이미 있어요)", "(同じ名前の単語帳がすでにあります)",
            "(a wordbook with this name already exists)");
    }
    QString wordExists() const {
        return in("(이미 내 단어에 있어요)", "(すでに登録されている単語です)",
            "(this word is already in your words)");
    }
    QString isGone() const {
        return in("(삭제됐거나 지금은 공유되지 않아요)", "(削除されたか、現在は共有されていません)",
            "(it was deleted, or isn't shared at the moment)");
    }
    QString changedSince() const {
        return in("(그 사이에 바뀐 내용이 있어 그대로 두었어요)",
            "(その間に変更された内容をそのまま残しました)",
            "(it was changed in the meantime, so it was left as it is)");
    }
    QString switchedOff() const {
        return in("(AI 도우미가 꺼졌어요)", "(AIアシスタントがオフになりました)",
            "(the assistant was switched off)");
    }
    QString tryLater() const {
        return in("(서버에 문제가 있어요. 잠시 후 다시 시도해주세요)",
            "(サーバーに問題があります。しばらくしてからもう一度お試しください)",
            "(the server has a problem; please try again later)");
    }
    QString wordInNoWordbook() const {
        return in("(단어는 추가했지만 단어장에는 넣지 못했어요)",
            "(単語は追加しましたが、単語帳には入れられませんでした)",
            "(the word was added but couldn't be put in the wordbook)");
    }
    /// The new value of a flag, or nothing if there is no such flag.
    QString flag(const QString &name, bool on) const {
        if (name == "mastered")
            return on ? in("암기 완료", "習得済み", "Mastered")
                      : in("학습 중", "学習中", "Studying");
        return {};
    }

private:
    QString in(const char *korean, const char *japanese, const char *english) const {
        return language == "ko" ? korean : language == "ja" ? japanese : english;
    }
};
