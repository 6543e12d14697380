#pragma once

#include "platform/core/Object.h"
#include "platform/core/Task.h"

namespace client {

struct SaveStateFetchResult {
    bool Successful = false;
    std::optional<game::SaveState> State; // none if the player has never been saved
};

/// Reads and writes saves in the cloud, by name. Errors are returned, never thrown.
class SaveStateManager : public platform::Object {
public:
    virtual platform::Task<SaveStateFetchResult> Fetch(std::string blobName) = 0;
    virtual platform::Task<bool> Save(std::string blobName, std::string data, std::string binaryData) = 0;
    /// Stores an additional copy, named after the day on which the game was started.
    virtual platform::Task<bool> Archive(std::string blobName, std::string data, std::string binaryData) = 0;
    /// Asks the service whether this device may still save. Returns false if another device is using the account now,
    /// or if the service does not answer.
    virtual platform::Task<bool> ValidateSession() = 0;
};

} // namespace client
