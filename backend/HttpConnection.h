#pragma once

#include "backend/Listener.h"

namespace backend {

/// Answers the requests of an HTTP connection, in order.
void StartHttpConnection(Listener& listener, boost::asio::ip::tcp::socket socket);

} // namespace backend
