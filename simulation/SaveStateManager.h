#pragma once

#include "platform/core/Object.h"
#include "platform/core/Task.h"

namespace client {

struct SaveStateFetchResult {
    bool Successful = false;
    std::optional<game::SaveState> State; // none when nothing was ever saved
};

/// Saves in the cloud, one blob per name. Errors are returned, never thrown.
class SaveStateManager : public platform::Object {
public:
    virtual platform::Task<SaveStateFetchResult> Fetch(std::string blobName) = 0;
    virtual platform::Task<bool> Save(std::string blobName, std::string data, std::string binaryData) = 0;
    /// Stores a copy, dated with the day of this start.
    virtual platform::Task<bool> Archive(std::string blobName, std::string data, std::string binaryData) = 0;
    /// Returns false if another device has taken over.
    virtual platform::Task<bool> ValidateSession() = 0;
};

} // namespace client
