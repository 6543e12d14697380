#pragma once

#include "services/storage/StorageManager.h"
#include "simulation/SaveStateManager.h"

namespace client {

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
    struct SignedUrls {
        StorageUrl read, write, archive;
    };
    const SignedUrls* Find(const std::string& blobName, const char* purpose) const;
    void RecordSaveResult(bool isAccepted);
    /// Uploads a save. Returns whether that succeeded.
    platform::Task<bool> Upload(StorageUrl url, std::string data, std::string binaryData, bool isMainSave);

    std::shared_ptr<StorageManager> storage;
    std::string applicationVersion;
    std::function<platform::Time()> gameTime;
    std::map<std::string, SignedUrls> signedUrls;
};

/// Whether the service has refused all saves of this device for about two days or longer. Other devices then load an
/// outdated save.
bool AreSavesRefused(platform::Time now);

} // namespace client
