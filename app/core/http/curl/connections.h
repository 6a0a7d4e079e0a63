#pragma once
#include <map>
#include <set>

/// The open connections. When the network changes, as on a journey, they die without notice.
class Connections {
public:
    Connections();
    ~Connections();
    Connections(const Connections &) = delete;

    void add(int socket, bool isRepeatable);
    /// Replaces a dead connection after some time, instead of waiting for the receive timeout:
    /// after 3 s if its requests are repeated. For others, this tells it from a server that takes
    /// long. To be called whenever one may have been made.
    void limitConnected();
    /// For libcurl.
    static int close(void *connections, int socket);
    /// Closes those of repeatable requests if the network leads elsewhere now, as from Wi-Fi to
    /// cable, so that they are sent again at once. To be called when there is `news`.
    void closeOutdated();

    const int news;  // a socket

private:
    std::map<int, bool> connecting_;  // whether their requests are repeatable
    std::set<int> repeatable_;        // connected
};
