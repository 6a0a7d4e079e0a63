#pragma once
#include "devserver/browser.h"

using dev::Json;

/// A learner who uses the server without the application.
struct ServerUser : Browser {
    explicit ServerUser(DevServer &server, const std::string &email = "mina@example.com",
        bool studied = true, int days = 14)
        : Browser(server) {
        server.addAccount(email, "kotoba123", days);
        signIn(email);
        if (!studied) server.rows("delete from subscriptions");
        if (!studied)
            server.rows(
                "delete from words where userId = (select id from accounts where email = :email)",
                {{"email", email}});
    }
    void signIn(const std::string &email) {
        post("/v1/auth/login", {{"email", email}, {"password", "kotoba123"}});
    }
    Json read(const std::string &path) { return get(path).json(); }
    Json ownWord() {
        return read("/v1/wordbooks/" +
            read("/v1/wordbooks")["wordbooks"][0]["id"].get<std::string>() +
            "/words?locale=en")["words"][0];
    }
    Json add(const std::string &term, const std::string &reading, const std::string &meaning) {
        return post("/v1/words",
            {{"dictionaryEntryId", term}, {"term", term}, {"reading", reading},
                {"meaning", meaning}})
            .json();
    }
    /// Puts a word into a new shared wordbook, and returns the path of that.
    std::string share(const Json &word) {
        const auto book =
            post("/v1/wordbooks", {{"name", word["reading"]}, {"shared", true}}).json();
        const auto path = "/v1/wordbooks/" + book["id"].get<std::string>();
        post(path + "/words", {{"wordId", word["id"]}});
        return path;
    }
    /// Subscribes to a wordbook with a single word, and copies it. Returns the ID of that copy.
    std::string subscribeAndCopy(const std::string &book) {
        post(book + "/subscribe");
        post(book + "/copy", {{"name", "copy"}});
        return words()[0]["id"];
    }
    /// Copies a wordbook with a single word, and makes that one the learner's own. Returns its ID.
    std::string copyAndChange(const std::string &book) {
        post(book + "/copy", {{"name", "Mine"}});
        const std::string copy = words()[0]["id"];
        send("PATCH", "/v1/words/" + copy, {{"meaning", "mine"}});
        return copy;
    }
    Json words() { return read("/v1/words?limit=1000&sort=newest")["words"]; }
    /// Searches the dictionary.
    Json find(const std::string &text) {
        return read("/v1/dictionary?locale=ko&expand=false&q=" +
            QUrl::toPercentEncoding(QString::fromStdString(text)).toStdString())["data"];
    }
    Json anyWord() { return read("/v1/study/new-pool?count=1&locale=en")["words"][0]; }
};

inline Json rating(
    const Json &word, const std::string &id, int quality, const std::string &day = "2026-07-01") {
    return {{"cardState", 1}, {"cardType", "word"}, {"difficulty", 5.5}, {"easeFactor", 2.5},
        {"elapsedDays", 0}, {"intervalDays", 0.0}, {"lapses", 0}, {"learningSteps", 1},
        {"nextReview", "2030-01-01T00:00:00.000Z"}, {"quality", quality}, {"reviewId", id},
        {"scheduledDays", 0}, {"snapshot", nullptr}, {"stability", quality * 1.5},
        {"studyDate", day}, {"wordId", word["id"]}};
}
