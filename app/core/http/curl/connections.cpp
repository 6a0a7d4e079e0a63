#include "connections.h"
#include <cstring>
#include <linux/rtnetlink.h>
#include <netinet/in.h>
#include <netinet/tcp.h>
#include <optional>
#include <sys/socket.h>
#include <unistd.h>

Connections::Connections()
    : news(socket(AF_NETLINK, SOCK_RAW | SOCK_NONBLOCK | SOCK_CLOEXEC, NETLINK_ROUTE)) {
    sockaddr_nl routes{};
    routes.nl_family = AF_NETLINK;
    routes.nl_groups = RTMGRP_IPV4_ROUTE | RTMGRP_IPV6_ROUTE;
    bind(news, reinterpret_cast<sockaddr *>(&routes), sizeof routes);
}

Connections::~Connections() { ::close(news); }

/// A reused connection is replaced after 3 s. For requests that can't be repeated, this tells a
/// dead connection from a server that takes long.
void Connections::add(int socket, bool isRepeatable) {
    const unsigned int most = isRepeatable ? 3000 : 20000;
    setsockopt(socket, IPPROTO_TCP, TCP_USER_TIMEOUT, &most, sizeof most);
    if (isRepeatable) repeatable_.insert(socket);
}

int Connections::close(void *connections, int socket) {
    static_cast<Connections *>(connections)->repeatable_.erase(socket);
    return ::close(socket);
}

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
