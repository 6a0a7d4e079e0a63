#pragma once
#include "core/view_model.h"
#include "native/host_channels.h"
#include "ui.h"

/// The page that handles something, and what it is handed.
struct Destination {
    QString location;
    QVariant extra = {};
};

/// One word is looked up; in a longer text the learner chooses some.
Destination shareTextDestination(const QString &text);

/// Takes what another program shared with Quelta, and leads to the page that handles it.
class ShareInbox : public ViewModel {
public:
    ShareInbox(HostChannels &host, const Ui &ui) : ViewModel(Ready), host_(host), ui_(ui) {
        open().start();
    }

private:
    Task<> open();
    Task<std::optional<Destination>> take();
    HostChannels &host_;
    const Ui &ui_;
};
