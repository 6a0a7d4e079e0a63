#pragma once
#include "config/platform.h"
#include "core/view_model.h"
#include "data/api/quelta_api_client.h"
#include <typeindex>

struct Settings;
struct Ui;

/// One signed-in learner. Each feature keeps here what must never reach the next learner, such as
/// its lists and what it has yet to send: `session.service<WordRepository>()` is made when it is
/// first asked for. All parts end with the sign-in, the newest first.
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

    /// A part is made of its session, of the server client, or of what this device remembers of the
    /// learner.
    template <class Part>
    Part &service() {
        for (const auto &part : parts_)
            if (part.type == typeid(Part)) return *static_cast<Part *>(part.made.get());
        std::shared_ptr<Part> made;
        if constexpr (std::constructible_from<Part, Session &>)
            made = std::make_shared<Part>(*this);
        else if constexpr (std::constructible_from<Part, QueltaApiClient &>)
            made = std::make_shared<Part>(api);
        else if constexpr (std::default_initializable<Part>) made = std::make_shared<Part>();
        else made = std::make_shared<Part>(*platform.preferences, userId);
        if constexpr (std::derived_from<Part, ViewModel>) emit viewModelCreated(made.get());
        parts_.push_back({typeid(Part), made});
        return *made;
    }

    /// Work that the learner would miss, such as ratings on their way, is given some time before
    /// the sign-out. `onTimeout` hears when that is over.
    void runBeforeSignOut(std::function<Task<>()> work,
        std::chrono::milliseconds time = std::chrono::seconds(2),
        std::function<void()> onTimeout = nullptr) {
        last_.push_back({std::move(work), time, std::move(onTimeout)});
    }
    Task<> finish();

signals:
    /// It has ended by itself, and is kept until it is known who signs in next. What the learner
    /// asked of the server waits.
    void suspended();
    /// A part is a view model that outlives its pages.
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
        std::function<void()> onTimeout;
    };
    std::vector<SignOutWork> last_;
};
