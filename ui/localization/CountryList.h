#pragma once

#include "platform/draw/Texture.h"

#include <string>
#include <vector>

namespace client {

/// A country for the player's profile. Names are English in every language.
struct CountryOption {
    std::string CountryCode; // "GB-ENG"
    std::string CountryName;
    platform::Sprite Sprite;
};

struct Region {
    std::string RegionName;
    std::vector<CountryOption> Options;
};

/// Returns all countries that have a flag. Created on the first call.
const std::vector<Region>& GetCountryOptions();

/// Returns the flag of a country code in any letter case; empty if there is none.
platform::Sprite FindFlag(std::string code);

} // namespace client
