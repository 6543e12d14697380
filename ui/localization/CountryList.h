#pragma once

#include "platform/draw/Texture.h"

#include <string>
#include <vector>

namespace client {

/// A country that players can choose for their profile. The names are in English for all players.
struct CountryOption {
    std::string CountryCode; // code of a country or region, such as "GB-ENG"
    std::string CountryName;
    platform::Sprite Sprite;
};

struct Region {
    std::string RegionName;
    std::vector<CountryOption> Options;
};

/// Returns all countries that have a flag, grouped by region. The list is created on the first call.
const std::vector<Region>& GetCountryOptions();

/// Returns the flag for a country code, in upper or lower case. Returns an empty sprite if there is none.
platform::Sprite FindFlag(std::string code);

} // namespace client
