#pragma once
#include <QString>
#include <functional>

class HttpClient;

/// The client of our server, with one class for each of its controllers. Include the header of the
/// controller that you use, such as words_api.h.
class QueltaApiClient {
public:
    /// `language` returns the current language of the learner, "ko" or "en", for each call.
    explicit QueltaApiClient(
        HttpClient &http, std::function<QString()> language = [] { return "ko"; })
        : http_(http), language_(std::move(language)) {}
    QString language() const { return language_(); }

    template <class Client = struct AccountControllerClient> Client accountController() {
        return {http_};
    }
    template <class Client = struct AiArchiveControllerClient> Client aiArchiveController() {
        return {http_};
    }
    template <class Client = struct AiBackupControllerClient> Client aiBackupController() {
        return {http_};
    }
    template <class Client = struct AiContextControllerClient> Client aiContextController() {
        return {http_};
    }
    template <class Client = struct AiFeedbackControllerClient> Client aiFeedbackController() {
        return {http_};
    }
    template <class Client = struct AiReportControllerClient> Client aiReportController() {
        return {http_};
    }
    template <class Client = struct AppleOAuthControllerClient> Client appleOAuthController() {
        return {http_};
    }
    template <class Client = struct AuthControllerClient> Client authController() {
        return {http_};
    }
    template <class Client = struct AvatarControllerClient> Client avatarController() {
        return {http_};
    }
    template <class Client = struct DictionaryContentRequestControllerClient> Client
    dictionaryContentRequestController() {
        return {http_};
    }
    template <class Client = struct DictionaryControllerClient> Client dictionaryController() {
        return {http_};
    }
    template <class Client = struct DictionaryEntrySiblingControllerClient> Client
    dictionaryEntrySiblingController() {
        return {http_};
    }
    template <class Client = struct DictionaryErrorReportControllerClient> Client
    dictionaryErrorReportController() {
        return {http_};
    }
    template <class Client = struct DictionaryWordRequestControllerClient> Client
    dictionaryWordRequestController() {
        return {http_};
    }
    template <class Client = struct ExtensionAuthControllerClient> Client
    extensionAuthController() {
        return {http_};
    }
    template <class Client = struct FeedbackControllerClient> Client feedbackController() {
        return {http_};
    }
    template <class Client = struct GoogleOAuthControllerClient> Client googleOAuthController() {
        return {http_};
    }
    template <class Client = struct GrammarControllerClient> Client grammarController() {
        return {http_};
    }
    template <class Client = struct IdiomBrowseControllerClient> Client idiomBrowseController() {
        return {http_};
    }
    template <class Client = struct IdiomControllerClient> Client idiomController() {
        return {http_};
    }
    template <class Client = struct KanjiControllerClient> Client kanjiController() {
        return {http_};
    }
    template <class Client = struct NotificationControllerClient> Client notificationController() {
        return {http_};
    }
    template <class Client = struct ProfileControllerClient> Client profileController() {
        return {http_};
    }
    template <class Client = struct StudyControllerClient> Client studyController() {
        return {http_};
    }
    template <class Client = struct SurveyControllerClient> Client surveyController() {
        return {http_};
    }
    template <class Client = struct TelemetryControllerClient> Client telemetryController() {
        return {http_};
    }
    template <class Client = struct UserBlockControllerClient> Client userBlockController() {
        return {http_};
    }
    template <class Client = struct WordbookControllerClient> Client wordbookController() {
        return {http_};
    }
    template <class Client = struct WordControllerClient> Client wordController() {
        return {http_};
    }
    template <class Client = struct WordExampleControllerClient> Client wordExampleController() {
        return {http_};
    }

private:
    HttpClient &http_;
    const std::function<QString()> language_;
};
