#pragma once

#include "app/net/ServiceClient.h"
#include "platform/core/Turn.h"
#include "platform/scene/Signal.h"

#include <deque>
#include <filesystem>
#include <fstream>

namespace client {

/// Something that the service must hear of, though it may take days.
struct Letter {
    std::string Action, SubAction; // "Event", "IncrementScore"
    json::object Members;
    std::int64_t Amount = 0; // of points that were earned
    /// Points with a name count once, however often they are sent. Without one they may travel with the next ones.
    std::string Name = {};
};

/// What the service still has to hear, in its order. It lies on the device until the service has answered, wherever the
/// game was closed meanwhile.
class Outbox : public platform::Object {
public:
    /// What an answer brings to the player's record, such as a reward; by "Team/ClickRequest". A feature puts its own
    /// in when it registers. The letter is forgotten only when the record has it: a game that ends in between asks
    /// again.
    using Settlement = std::function<platform::Task<bool>(Letter letter, ServiceAnswer answer)>;
    static inline std::map<std::string, Settlement> Settlements;

    using Post = std::function<platform::Task<ServiceAnswer>(const Letter& letter)>;
    /// Without a file it lasts as long as this object.
    Outbox(std::filesystem::path path, Post post);

    /// Kept when this returns, and sent soon.
    void Add(Letter letter);
    const std::deque<Letter>& Waiting() const { return waiting; }
    /// Sends what waits. Whether the service knows everything now: for whoever looks at a ranking or claims a prize.
    platform::Task<bool> Deliver();
    /// What has come of each, also when it was refused.
    platform::Signal<const Letter&, const ServiceAnswer&> answered;

private:
    void Strike(const Letter& letter);
    void Write(const std::string& line);
    platform::Task<void> DeliverSoon();

    std::filesystem::path path;
    std::ofstream file; // a line for each letter, and one more when it has arrived
    Post post;
    std::deque<Letter> waiting;
    std::size_t open = 0; // so many at the end have not left yet: points may still be added to them
    platform::Turn::Queue turns;
    bool isDelivering = false;
};

} // namespace client
