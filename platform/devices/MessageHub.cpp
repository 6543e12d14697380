#include "platform/devices/MessageHub.h"

#include "platform/net/HttpClient.h"

namespace platform {

Task<DeviceResult<bool>> MessageHub::Subscribe(std::string topic) {
    auto answer = bridge.Ask("MessageHub.Subscribe", {{"topic", topic}}, true);
    topics.insert(std::move(topic));
    return answer;
}

Task<DeviceResult<bool>> MessageHub::Unsubscribe(std::string topic) {
    topics.erase(topic);
    return bridge.Ask("MessageHub.Unsubscribe", {{"topic", topic}}, true);
}

int MessageHub::Schedule(LocalNotification notification) {
    bridge.Send("MessageHub.Schedule", {{"title", notification.title},
                                        {"text", notification.text},
                                        {"fireTime", ToIsoText(notification.fireTime)},
                                        {"data", notification.data}});
    scheduled[++lastId] = std::move(notification);
    return lastId;
}

void MessageHub::Cancel(int id) {
    bridge.Send("MessageHub.Cancel", {{"id", id}});
    scheduled.erase(id);
}

void MessageHub::CancelAll() {
    bridge.Send("MessageHub.CancelAll");
    scheduled.clear();
}

void MessageHub::SetLinkOrigins(std::vector<std::string> origins) {
    linkOrigins = std::move(origins);
    // Ends each origin with "/", so that "https://play.example" does not match "https://play.example.evil.test".
    for (std::string& origin : linkOrigins)
        if (!origin.ends_with('/')) origin += '/';
}

bool MessageHub::OpenLink(std::string url) {
    const bool isGameLink =
        std::ranges::any_of(linkOrigins, [&](const auto& origin) { return url.starts_with(origin); });
    if (!isGameLink) return false;
    OpenedLink link;
    const size_t queryMark = url.find('?');
    link.rawQuery = queryMark == url.npos ? url : url.substr(queryMark + 1);
    for (const auto part : std::views::split(link.rawQuery, '&')) {
        const std::string_view parameter(part);
        const size_t equals = parameter.find('=');
        if (equals != parameter.npos && equals > 0)
            link.query[std::string(parameter.substr(0, equals))] = UnescapeUrl(parameter.substr(equals + 1));
    }
    link.url = std::move(url);
    MainLoop::Get().AtNextFrame([this, link = std::move(link)] { linkOpened(link); });
    return true;
}

} // namespace platform
