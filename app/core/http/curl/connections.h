#pragma once
#include <set>

/// The open connections. When the network changes, as on a journey, they die without notice.
class Connections {
public:
    Connections();
    ~Connections();
    Connections(const Connections &) = delete;

    /// Replaces a dead connection after some time, instead of waiting for the receive timeout.
    void add(int socket, bool isRepeatable);
    /// For libcurl.
    static int close(void *connections, int socket);
    /// Closes those of repeatable requests if the network leads elsewhere now, as from Wi-Fi to
    /// cable, so that they are sent again at once. To be called when there is `news`.
    void closeOutdated();

    const int news;  // a socket

private:
    std::set<int> repeatable_;
};
