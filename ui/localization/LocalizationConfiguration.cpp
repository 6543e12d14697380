#include "ui/localization/LocalizationConfiguration.h"

#include "app/util/Json.h"
#include "platform/core/Log.h"

namespace client {

LocalizationConfiguration LocalizationConfiguration::Parse(std::string_view settings) {
    LocalizationConfiguration configuration;
    json::error_code error;
    const json::value parsed = json::parse(settings, error);
    if (error) {
        logger.Error("Failed to parse localization settings {}", error.message());
    } else if (const json::object* values = parsed.if_object()) {
        configuration.ProjectId = SafeGetString(*values, "ProjectId");
        configuration.AutoUploadGameStrings = SafeGetBool(*values, "AutoUploadGameStrings");
        configuration.AutoPurchase = SafeGetBool(*values, "AutoPurchase");
        configuration.Enabled = SafeGetBool(*values, "Enabled", true);
        configuration.AutoUploadStorePresence = SafeGetBool(*values, "AutoUploadStorePresence");
        configuration.PrimaryLoc = SafeGetString(*values, "PrimaryLoc", "en-US");
        configuration.DoPsuedoLoc = SafeGetBool(*values, "DoPsuedoLoc");
        if (const json::array* locales = SafeGetList(*values, "SupportedLocs"))
            for (const auto& locale : *locales)
                if (locale.is_string()) configuration.SupportedLocs.emplace_back(locale.get_string());
    } else {
        logger.Error("Top level localization settings was not a dictionary");
    }
    if (configuration.ProjectId.empty()) configuration.Enabled = false;
    return configuration;
}

} // namespace client
