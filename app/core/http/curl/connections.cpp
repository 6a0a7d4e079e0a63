#include "connections.h"
#include <cstring>
#include <linux/rtnetlink.h>
#include <netinet/in.h>
#include <netinet/tcp.h>
#include <optional>
#include <sys/socket.h>
#include <unistd.h>

using namespace std::chrono_literals;

Connections::Connections()
    : news(socket(AF_NETLINK, SOCK_RAW | SOCK_NONBLOCK | SOCK_CLOEXEC, NETLINK_ROUTE)) {
    sockaddr_nl routes{};
    routes.nl_family = AF_NETLINK;
    routes.nl_groups = RTMGRP_IPV4_ROUTE | RTMGRP_IPV6_ROUTE;
    bind(news, reinterpret_cast<sockaddr *>(&routes), sizeof routes);
}

Connections::~Connections() { ::close(news); }

using Address = sockaddr_storage;

/// The address at one end of a socket, without the port.
static std::optional<Address> addressOf(int socket, decltype(getsockname) *end) {
    Address address{};
    socklen_t size = sizeof address;
    if (end(socket, reinterpret_cast<sockaddr *>(&address), &size)) return {};
    if (address.ss_family == AF_INET) reinterpret_cast<sockaddr_in &>(address).sin_port = 0;
    else reinterpret_cast<sockaddr_in6 &>(address).sin6_port = 0;
    return address;
}

/// Limits how long the other side may acknowledge nothing.
static void limit(int socket, std::chrono::milliseconds time) {
    const auto most = unsigned(time.count());
    setsockopt(socket, IPPROTO_TCP, TCP_USER_TIMEOUT, &most, sizeof most);
}

void Connections::add(int socket, bool isRepeatable) {
    limit(socket, 10s);  // a train's Wi-Fi may take several seconds
    connecting_[socket] = isRepeatable;
}

/// Once connected, the system knows how slow the network is, and waits for it.
void Connections::limitConnected() {
    std::erase_if(connecting_, [this](const auto &each) {
        const auto [socket, isRepeatable] = each;
        if (!addressOf(socket, getpeername)) return false;
        limit(socket, isRepeatable ? 3s : 20s);
        if (isRepeatable) repeatable_.insert(socket);
        return true;
    });
}

int Connections::close(void *connections, int socket) {
    auto *self = static_cast<Connections *>(connections);
    self->connecting_.erase(socket);
    self->repeatable_.erase(socket);
    return ::close(socket);
}

/// Whether a new connection to the same server would have another address here.
static bool isOutdated(int socket) {
    auto server = addressOf(socket, getpeername);
    const auto here = addressOf(socket, getsockname);
    if (!server || !here) return false;
    reinterpret_cast<sockaddr_in &>(*server).sin_port = htons(9);  // nothing is sent
    const int probe = ::socket(server->ss_family, SOCK_DGRAM | SOCK_CLOEXEC, 0);
    const bool isReachable =
        !connect(probe, reinterpret_cast<sockaddr *>(&*server), sizeof *server);
    const auto now = isReachable ? addressOf(probe, getsockname) : std::nullopt;
    ::close(probe);
    return now && memcmp(&*now, &*here, sizeof *now) != 0;
}

void Connections::closeOutdated() {
    char message[8192];
    bool changed = false;
    while (recv(news, message, sizeof message, 0) > 0) changed = true;
    if (!changed) return;
    for (const int socket : repeatable_)
        if (isOutdated(socket)) shutdown(socket, SHUT_RDWR);
}
