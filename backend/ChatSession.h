#pragma once

#include "backend/Listener.h"

#include <boost/beast/core/tcp_stream.hpp>
#include <boost/beast/http/message.hpp>
#include <boost/beast/http/string_body.hpp>

namespace backend {

/// Turns an HTTP connection into the player's WebSocket for chat and notifications.
void StartChatSession(Listener& listener, boost::beast::tcp_stream stream, const FairQueue::ClientAddressPtr& client,
                      Id player, const boost::beast::http::request<boost::beast::http::string_body>& request);

} // namespace backend
