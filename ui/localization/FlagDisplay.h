#pragma once

#include "platform/draw/Image.h"

namespace client {

/// The data that determines a player's flag.
struct FlagOwner {
    std::int64_t playerId = 0;
    std::string country; // the country that the player has chosen, or else the one that the service has detected
    bool hideCountry = false, isDeleted = false, isBot = false;
};

/// The flag next to a player's picture.
class FlagDisplay : public platform::Component {
public:
    static void Describe(platform::Description& d);

    /// Shows the player's flag. Returns false if there is none to show.
    bool Render(const FlagOwner* profile);

    platform::Ref<platform::Image> Image;

private:
    static std::string CodeFor(FlagOwner profile);
};

} // namespace client
