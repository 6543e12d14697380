#pragma once

#include "platform/draw/Texture.h"

#include <string>
#include <vector>

namespace client {

/// A country that a player may show on his profile. Names are English in every language.
struct CountryOption {
    std::string CountryCode; // "GB-ENG"
    std::string CountryName;
    platform::Sprite Sprite;
};

struct Region {
    std::string RegionName;
    std::vector<CountryOption> Options;
};

/// All countries that have a flag, made at the first call.
const std::vector<Region>& GetCountryOptions();

/// The flag of a country code in any letter case; empty when there is none.
platform::Sprite FindFlag(std::string code);

} // namespace client
