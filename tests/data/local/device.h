#pragma once
#include "core/http/curl_client.h"
#include "core/waiting.h"
#include "data/auth/auth_controller.h"
#include "data/http/http_stack.h"
#include "data/local/pending_review_store.h"
#include "data/repositories/quiz_repository.h"
#include "domain/quiz/build_review.h"
#include "domain/study/study_day.h"
#include <QUuid>
#include <iostream>

/// A signed-in learner who rates words like the quiz. Prints "chose <review> <quality>" when a
/// rating is given or changed, and "kept <review> <quality>" when it is displayed as accepted.
class Rater : public QObject {
public:
    Rater(Preferences &preferences, QueltaApiClient &api, const AuthController &auth,
        QStringList &words)
        : words_(words),
          quiz_(api),
          outbox_(preferences, auth.userId(),
              [&auth, id = auth.userId()] { return auth.userId() == id && !auth.isSigningOut(); }) {
    }

    /// Sends stored ratings, then rates the words one after another without waiting for the server.
    /// Ends when the server has everything.
    Task<> study() {
        co_await replay();
        while (!words_.isEmpty()) {
            rate({.word = {.id = words_.takeFirst()}}).detach();
            co_await pause(*this, std::chrono::milliseconds(random_.bounded(20)));
        }
        while (!outbox_.isEmpty()) co_await replay();
        qApp->quit();
    }

private:
    Task<> replay() {
        co_await quiz_.sendPending(outbox_);
        // cancelled here if the session has ended
        co_await pause(*this, std::chrono::milliseconds(1));
    }

    Task<> rate(DueCard card) {
        const Moment now =
            std::chrono::floor<std::chrono::microseconds>(std::chrono::system_clock::now());
        const QString id = QUuid::createUuid().toString(QUuid::WithoutBraces);
        try {
            const auto first = choose(card, id, now);
            const RecordReviewResponse answer =
                co_await outbox_.sendReview(first, [this](RecordReviewRequest each) {
                    say("kept", each);  // it is stored now
                    return quiz_.review(each);
                });
            if (random_.bounded(3) > 0) co_return;

            const qint64 revision = answer.revision.value();
            const auto second = choose(card, id, now);
            co_await outbox_.sendCorrection(
                id, {revision, second}, [this](QString id, CorrectReviewRequest each) {
                    say("kept", each.review);
                    return quiz_.correctReview(each.expectedRevision, each.review, id);
                });
        } catch (const HttpFailure &) {
            // Stored ratings are sent later.
        } catch (const ReviewAccountInactive &) {
            // The session has ended.
        }
    }

    RecordReviewRequest choose(const DueCard &card, const QString &id, Moment now) {
        auto record = buildReview(card, "word", now, Rating(random_.bounded(1, 5)));
        record.reviewId = id;
        record.studyDate = studyDayOf(now, {});
        say("chose", record);
        return record;
    }

    static void say(const char *what, const RecordReviewRequest &record) {
        std::cout << what << ' ' << record.reviewId->toStdString() << ' ' << record.quality
                  << std::endl;
    }

    QStringList &words_;
    QuizRepository quiz_;
    PendingReviewStore outbox_;
    QRandomGenerator random_ = QRandomGenerator::securelySeeded();
};

/// Replaces the keychain by a persistent store.
class KeptSecrets : public SecureStore {
public:
    explicit KeptSecrets(Preferences &preferences) : preferences_(preferences) {}
    Task<std::optional<QString>> read(QString key) override {
        co_return preferences_.text("secret:" + key);
    }
    Task<> write(QString key, QString value) override {
        co_await preferences_.setText("secret:" + key, value);
    }
    Task<> remove(QString key) override { co_await preferences_.remove("secret:" + key); }

private:
    Preferences &preferences_;
};

/// A device that signs in again whenever its session has ended.
class Device : public QObject {
public:
    Device(const QString &server, const QString &folder, const QStringList &words)
        : words_(words),
          preferences_(folder),
          http_(transport_, secrets_, preferences_, folder, server.toUtf8(), "1.0.0",
              [this](bool accountDeleted) { auth_.onExpired(accountDeleted); }) {
        connect(&auth_, &AuthController::changed, this, &Device::follow, Qt::QueuedConnection);
        auth_.boot().detach();
    }

private:
    void follow() {
        if (auth_.userId().isEmpty()) {
            rater_.reset();
            auth_.signIn("mina@example.com", "kotoba123").detach();
        } else if (!rater_) {
            rater_.emplace(preferences_, api_, auth_, words_);
            rater_->study().detach();
        }
    }

    QStringList words_;  // words to rate
    Preferences preferences_;
    KeptSecrets secrets_{preferences_};
    CurlClient transport_;
    HttpStack http_;
    QueltaApiClient api_{http_};
    AuthRepository accounts_{api_};
    AuthController auth_{http_, api_, accounts_};
    std::optional<Rater> rater_;
};
