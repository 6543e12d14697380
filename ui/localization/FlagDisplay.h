#pragma once

#include "platform/draw/Image.h"

namespace client {

/// The data that determines a player's flag.
struct FlagOwner {
    std::int64_t playerId = 0;
    std::string country; // the player's choice, else the one from the service
    bool hideCountry = false, isDeleted = false, isBot = false;
};

/// A player's flag, next to the picture.
class FlagDisplay : public platform::Component {
public:
    static void Describe(platform::Description& d);

    /// Shows the flag. Returns whether there is one.
    bool Render(const FlagOwner* profile);

    platform::Ref<platform::Image> Image;

private:
    static std::string CodeFor(FlagOwner profile);
};

} // namespace client
