#pragma once

#include "services/storage/StorageManager.h"
#include "simulation/SaveStateManager.h"

namespace client {

/// Saved games at the storage service. Their signed URLs are requested once, and again after they have expired.
class CloudSaves final : public SaveStateManager {
public:
    CloudSaves(std::shared_ptr<StorageManager> storage, std::string applicationVersion,
               std::function<platform::Time()> gameTime)
        : storage(std::move(storage)), applicationVersion(std::move(applicationVersion)),
          gameTime(std::move(gameTime)) {}

    platform::Task<bool> Init(std::vector<std::string> blobNames);

    platform::Task<SaveStateFetchResult> Fetch(std::string blobName) override;
    platform::Task<bool> Save(std::string blobName, std::string data, std::string binaryData) override;
    platform::Task<bool> Archive(std::string blobName, std::string data, std::string binaryData) override;
    platform::Task<bool> ValidateSession() override { return storage->ValidateSession(); }

private:
    struct Addresses {
        StorageUrl read, write, archive;
    };
    const Addresses* Find(const std::string& blobName, const char* purpose) const;
    void RecordAnswer(bool isTaken);
    /// Whether the upload succeeded.
    platform::Task<bool> Upload(StorageUrl url, std::string data, std::string binaryData, bool isCounted);

    std::shared_ptr<StorageManager> storage;
    std::string applicationVersion;
    std::function<platform::Time()> gameTime;
    std::map<std::string, Addresses> addresses;
};

/// Whether the service has refused this device's saves for two days. Another device would then load an old game.
bool AreSavesRefused(platform::Time now);

} // namespace client
