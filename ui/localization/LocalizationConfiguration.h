#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace client {

/// Which languages the game offers, and what the tools that exchange texts with the translators need.
struct LocalizationConfiguration {
    /// Never fails: what cannot be read keeps its default and is logged.
    static LocalizationConfiguration Parse(std::string_view settings);

    std::string ProjectId;
    bool AutoUploadGameStrings = false;
    bool AutoPurchase = false;
    bool Enabled = true; // only with a project
    bool AutoUploadStorePresence = false;
    std::string PrimaryLoc = "en-US";
    bool DoPsuedoLoc = false;
    std::vector<std::string> SupportedLocs;
};

} // namespace client
