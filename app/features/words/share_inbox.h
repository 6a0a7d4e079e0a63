#pragma once
#include "core/view_model.h"
#include "native/host_channels.h"
#include "ui.h"

/// A page with an argument.
struct Destination {
    QString location;
    QVariant extra = {};
};

/// A single word opens the dictionary search, longer text a scan.
Destination shareTextDestination(const QString &text);

/// Opens the page for content shared by another program.
class ShareInbox : public ViewModel {
public:
    ShareInbox(HostChannels &host, const Ui &ui) : ViewModel(Ready), host_(host), ui_(ui) {
        open().detach();
    }

private:
    Task<> open();
    Task<std::optional<Destination>> take();
    HostChannels &host_;
    const Ui &ui_;
};
