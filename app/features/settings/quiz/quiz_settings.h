#pragma once
#include "core/view_model.h"
#include "features/words/form/wordbook_offer.h"
#include "quiz_settings_state.h"

class PushTokenService;
class Session;
class StudyRepository;
struct Ui;

/// Settings of the daily quiz, which have to be saved.
class QuizSettings : public ViewModel {
    VIEW_MODEL(QuizSettingsState)
    Q_PROPERTY(WordbookOffer *wordbooks READ wordbooks CONSTANT FINAL)
    Q_PROPERTY(bool expandAdvanced MEMBER expandAdvanced_ CONSTANT FINAL)
    Q_PROPERTY(bool canRemind MEMBER canRemind_ CONSTANT FINAL)
public:
    /// `expandAdvanced` shows the advanced settings from the start.
    QuizSettings(Session &session, PushTokenService &reminders, bool expandAdvanced = false);
    WordbookOffer *wordbooks() { return &wordbooks_; }

    Q_INVOKABLE void setDayStart(int hour, int minute) {
        choose([=](auto &chosen) {
            chosen.notificationHour = hour;
            chosen.notificationMinute = minute;
        });
    }
    Q_INVOKABLE void setDailyCards(int cards) {
        choose([=](auto &chosen) { chosen.sessionSize = cards; });
    }
    /// -1: automatic
    Q_INVOKABLE void setReserve(int percent) {
        choose([=](auto &chosen) {
            chosen.newMixMode = percent < 0 ? NewMixMode::automatic : NewMixMode::manual;
            chosen.newCardRatio = percent;
        });
    }
    Q_INVOKABLE void setExampleShare(int percent) {
        choose([=](auto &chosen) { chosen.exampleQuizRatio = percent; });
    }
    Q_INVOKABLE void setWritingShare(int percent) {
        choose([=](auto &chosen) { chosen.writingQuizRatio = percent; });
    }
    Q_INVOKABLE void setWordbooks(const QStringList &ids) {
        choose([&](auto &chosen) { chosen.wordbookIds = ids; });
    }
    /// 0: all levels
    Q_INVOKABLE void setJlptLevel(int level) {
        choose(
            [=](auto &chosen) { chosen.jlptFilter = level ? std::optional(level) : std::nullopt; });
    }
    Q_INVOKABLE void setReminded(bool reminded) {
        choose([=](auto &chosen) { chosen.notificationEnabled = reminded; });
    }
    Q_INVOKABLE void setFollowUpHours(int hours) {
        choose([=](auto &chosen) { chosen.followUpHours = hours; });
    }
    Q_INVOKABLE void setNewCardOrder(int order) {
        choose([=](auto &chosen) { chosen.newCardOrder = wireName(NewCardOrder::Value(order)); });
    }
    Q_INVOKABLE void setTimeLimit(int seconds) {
        choose([=](auto &chosen) { chosen.timeLimitSeconds = seconds; });
    }
    Q_INVOKABLE void setLeechThreshold(int times) {
        choose([=](auto &chosen) { chosen.leechThreshold = times; });
    }
    Q_INVOKABLE void save() {
        if (!busy() && state().dirty()) send().detach();
    }

private:
    Task<> load(Run) override;
    void follow(const QuizSettingsResponse &saved);
    Task<> send();
    void choose(auto set) {
        change([&](auto &next) {
            set(next.chosen);
            complete(next.chosen);
        });
    }
    /// Updates settings that depend on others.
    static void complete(QuizSettingsResponse &chosen);

    QList<QuizSettingsResponse> sent_;  // without an answer
    StudyRepository &study_;
    PushTokenService &reminders_;
    const Ui &ui_;
    WordbookOffer wordbooks_;
    const bool expandAdvanced_, canRemind_;
};
