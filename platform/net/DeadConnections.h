#pragma once

#include <netinet/in.h>
#include <netinet/tcp.h>

namespace platform {

/// Who has changed his network is told nothing of his old connections. This one ends when nobody confirms for so long
/// what was sent, and nothing of that arrives later.
inline void EndWhenUnconfirmed(int socket) {
    constexpr unsigned milliseconds = 8'000;
    setsockopt(socket, IPPROTO_TCP, TCP_USER_TIMEOUT, &milliseconds, sizeof milliseconds);
}

} // namespace platform
