#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace client {

/// The languages that the game offers, and the settings of the tools that exchange texts with the translators.
struct LocalizationConfiguration {
    /// Parses the settings. Missing or invalid values keep their defaults. Logs an error if the text is not a JSON
    /// object.
    static LocalizationConfiguration Parse(std::string_view settings);

    std::string ProjectId;
    bool AutoUploadGameStrings = false;
    bool AutoPurchase = false;
    bool Enabled = true; // Parse sets it to false if there is no ProjectId
    bool AutoUploadStorePresence = false;
    std::string PrimaryLoc = "en-US";
    bool DoPsuedoLoc = false;
    std::vector<std::string> SupportedLocs;
};

} // namespace client
