#pragma once
#include "config/platform.h"
#include "core/view_model.h"
#include "data/api/quelta_api_client.h"
#include <typeindex>

struct Settings;
struct Ui;

/// A signed-in learner, with all data that must never reach the next one.
/// `session.service<WordRepository>()` creates a service on first use. They are destroyed with the
/// session, the newest first.
class Session : public QObject {
    Q_OBJECT
public:
    Session(QString userId, const Platform &platform, std::shared_ptr<HttpClient> http,
        const QueltaApiClient &api, Settings &settings, const Ui &ui)
        : userId(std::move(userId)),
          platform(platform),
          http_(std::move(http)),
          api(*http_, [&api] { return api.language(); }),
          settings(settings),
          ui(ui) {}
    ~Session() override {
        while (!parts_.empty()) parts_.pop_back();
    }

    const QString userId;
    const Platform &platform;

private:
    const std::shared_ptr<HttpClient> http_;

public:
    QueltaApiClient api;
    Settings &settings;
    const Ui &ui;

    /// Creates the service from the session, the server client, the preferences and the user's ID,
    /// or the last three.
    template <class Part>
    Part &service() {
        for (const auto &part : parts_)
            if (part.type == typeid(Part)) return *static_cast<Part *>(part.made.get());
        std::shared_ptr<Part> made;
        if constexpr (std::constructible_from<Part, Session &>)
            made = std::make_shared<Part>(*this);
        else if constexpr (std::constructible_from<Part, QueltaApiClient &>)
            made = std::make_shared<Part>(api);
        else if constexpr (std::constructible_from<Part, QueltaApiClient &, Preferences &,
                               const QString &>)
            made = std::make_shared<Part>(api, *platform.preferences, userId);
        else if constexpr (std::default_initializable<Part>) made = std::make_shared<Part>();
        else {
            static_assert(std::constructible_from<Part, Preferences &, const QString &>,
                "The constructor of a service takes the session, which has the other services");
            made = std::make_shared<Part>(*platform.preferences, userId);
        }
        if constexpr (std::derived_from<Part, ViewModel>) emit viewModelCreated(made.get());
        parts_.push_back({typeid(Part), made});
        return *made;
    }

    /// Registers work that must complete before the sign-out, such as sending reviews, within a
    /// timeout.
    void runBeforeSignOut(
        std::function<Task<>()> work, std::chrono::milliseconds time = std::chrono::seconds(2)) {
        last_.push_back({std::move(work), time});
    }
    Task<> finish();

signals:
    /// The session has expired. It is kept until somebody signs in, and its requests wait.
    void suspended();
    /// Emitted for services that are view models.
    void viewModelCreated(ViewModel *model);

private:
    struct Part {
        std::type_index type;
        std::shared_ptr<void> made;
    };
    std::vector<Part> parts_;
    struct SignOutWork {
        std::function<Task<>()> work;
        std::chrono::milliseconds time;
    };
    std::vector<SignOutWork> last_;
};
