#pragma once

#include "platform/draw/Image.h"

namespace client {

/// What a flag needs to know of a player.
struct FlagOwner {
    std::int64_t playerId = 0;
    std::string country; // the code he chose, else the one the service reports
    bool hideCountry = false, isDeleted = false, isBot = false;
};

/// A player's flag, beside his picture.
class FlagDisplay : public platform::Component {
public:
    static void Describe(platform::Description& d);

    /// Whether there is a flag to show.
    bool Render(const FlagOwner* profile);

    platform::Ref<platform::Image> Image;

private:
    static std::string CodeFor(FlagOwner profile);
};

} // namespace client
