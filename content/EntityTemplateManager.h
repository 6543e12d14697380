#pragma once

#include "content/EntityTemplateProvider.h"
#include "content/SolidFile.h"
#include "platform/core/Task.h"

#include <filesystem>

namespace client {

/// Provides all content records of the running game. At start-up, only the index is read. Each record is parsed when it
/// is first needed, and then shared by all callers.
class EntityTemplateManager : public platform::Object, public game::IEntityTemplateProvider {
public:
    const game::EntityTemplate* GetEntityTemplateById(int etid) const override;
    const game::EntityTemplate* GetEntityTemplateByNameThisIsExpensive(std::string_view name) const override;
    bool EntityTemplateExists(std::string_view name) const override;
    std::vector<const game::EntityTemplate*> GetEntityTemplatesByTag(game::EntityTag tag,
                                                                     bool includeAbstract = false) const override;
    std::string GetEntityTemplateName(int etid) const override;
    std::string GetEntityTemplateName(const game::EntityTemplate* record) const;

    /// Loads the content version that the manifest requires, and downloads it if necessary. If that fails, loads the
    /// content of the last start, or else the content that is packed with the game. Returns false if none of them can
    /// be read. Throws if a download cannot be stored. If the developer setting "ContentSources" names a folder,
    /// compiles the content sources in that folder instead.
    platform::Task<bool> Init(std::filesystem::path folder);
    /// Returns the version of the content. Returns "Local" if it was not loaded through the manifest.
    std::string DataVersionString() const;
    const std::optional<game::ApplicationVersion>& LoadedVersion() const { return loadedVersion; }

    /// Opens a file with content records. The index of the records is in the file's global metadata.
    std::expected<void, std::string> OpenContent(const std::filesystem::path& path);
    /// Uses records that were compiled from a developer's content sources.
    void InitFromContentLibrary(game::ContentSet library);

    /// Returns the index of all content records; null until content is loaded.
    const game::EntityTemplateIndex* Index() const { return index ? &*index : nullptr; }

private:
    bool LoadFromCachedEditorContent(const std::filesystem::path& sources);
    platform::Task<bool> InitLazily(std::filesystem::path folder, bool force);
    void SetIndex(game::EntityTemplateIndex loaded);
    int IdOf(std::string_view name) const;
    std::unique_ptr<game::EntityTemplate> LoadEntityTemplateFromDisk(int etid) const;

    mutable std::optional<SolidFile> parsedSolidFile;
    mutable std::unordered_map<int, std::unique_ptr<game::EntityTemplate>> loadedEntityTemplates;
    std::optional<game::EntityTemplateIndex> index;
    std::map<std::string, int, std::less<>> nameToId;
    std::optional<game::ApplicationVersion> loadedVersion;
    std::filesystem::path versionFile; // the file that contains the version of the downloaded content
};

} // namespace client
