#pragma once

#include "platform/core/Object.h"
#include "platform/core/Task.h"

namespace client {

struct SaveStateFetchResult {
    bool Successful = false;
    std::optional<game::SaveState> State; // none when nothing was ever saved
};

/// Saved games in the cloud, one blob per name. Failures are answers, never exceptions.
class SaveStateManager : public platform::Object {
public:
    virtual platform::Task<SaveStateFetchResult> Fetch(std::string blobName) = 0;
    virtual platform::Task<bool> Save(std::string blobName, std::string data, std::string binaryData) = 0;
    /// A copy dated with the day of this start.
    virtual platform::Task<bool> Archive(std::string blobName, std::string data, std::string binaryData) = 0;
    /// False once another device has taken over.
    virtual platform::Task<bool> ValidateSession() = 0;
};

} // namespace client
