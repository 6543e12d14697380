#pragma once

#include "platform/scene/Description.h"

namespace client {

struct HomeEntry;

/// The strip of cards that features show at home. Without any it takes no room.
class HomeCards : public platform::Component {
public:
    void Init();
    static void Describe(platform::Description& d);

private:
    /// Shows what is wanted now. A card is made when it is first wanted, and kept.
    void Render();

    platform::Ref<platform::Node> Cards;
    std::map<const HomeEntry*, platform::Ref<platform::Node>> made;
};

} // namespace client
