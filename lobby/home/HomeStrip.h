#pragma once

#include "platform/scene/Description.h"

namespace client {

struct HomeEntry;

/// What features show in places of one kind, side by side. Without any it takes no room.
class HomeStrip : public platform::Component {
public:
    /// `wanted` says what is to be seen now, in its order.
    void Init(std::function<std::vector<const HomeEntry*>()> wanted);
    static void Describe(platform::Description& d);

private:
    /// An entry is made when it is first wanted, and kept.
    void Render();

    platform::Ref<platform::Node> Entries;
    std::function<std::vector<const HomeEntry*>()> wantedEntries;
    std::map<const HomeEntry*, platform::Ref<platform::Node>> made;
    std::vector<const HomeEntry*> shown;
};

} // namespace client
