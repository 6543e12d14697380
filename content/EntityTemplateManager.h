#pragma once

#include "content/EntityTemplateProvider.h"
#include "content/SolidFile.h"
#include "platform/core/Task.h"

#include <filesystem>

namespace client {

/// All content records of the running game. Loading the content reads only the index. Each record is parsed on first
/// use, and then shared.
class EntityTemplateManager : public platform::Object, public game::IEntityTemplateProvider {
public:
    const game::EntityTemplate* GetEntityTemplateById(int etid) const override;
    const game::EntityTemplate* GetEntityTemplateByNameThisIsExpensive(std::string_view name) const override;
    bool EntityTemplateExists(std::string_view name) const override;
    std::vector<const game::EntityTemplate*> GetEntityTemplatesByTag(game::EntityTag tag,
                                                                     bool includeAbstract = false) const override;
    std::string GetEntityTemplateName(int etid) const override;
    std::string GetEntityTemplateName(const game::EntityTemplate* record) const;

    /// Loads the content that the manifest names, from the download folder or the network. Throws if it cannot be
    /// stored or read. The setting "ContentSources" replaces it with the sources in a folder.
    platform::Task<bool> Init(std::filesystem::path folder);
    /// Returns the content's version; "Local" if it did not come through the manifest.
    std::string DataVersionString() const;
    const std::optional<game::ApplicationVersion>& LoadedVersion() const { return loadedVersion; }

    /// Opens a container whose global metadata is the index.
    std::expected<void, std::string> OpenContent(const std::filesystem::path& path);
    /// Loads records that were just compiled.
    void InitFromContentLibrary(game::ContentSet library);

    /// Null until content is loaded.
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
    std::filesystem::path versionFile; // holds the version of the downloaded content
};

} // namespace client
