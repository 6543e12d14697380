#include "content/EntityTemplateManager.h"

#include "app/Environment.h"
#include "content/compiler/EditorContent.h"
#include "content/ContentFiles.h"
#include "content/EntityTemplateIndex.h"
#include "content/ManifestManager.h"
#include "content/PackedContent.h"
#include "platform/core/Log.h"

namespace client {

using game::EntityTemplate;

const EntityTemplate* EntityTemplateManager::GetEntityTemplateById(int etid) const {
    if (const auto cached = loadedEntityTemplates.find(etid); cached != loadedEntityTemplates.end())
        return cached->second.get();
    if (parsedSolidFile)
        if (auto loaded = LoadEntityTemplateFromDisk(etid))
            return loadedEntityTemplates.emplace(etid, std::move(loaded)).first->second.get();
    logger.Error("Failed to find entity template by id {}", etid);
    return nullptr;
}

std::unique_ptr<EntityTemplate> EntityTemplateManager::LoadEntityTemplateFromDisk(int etid) const {
    const auto entry = parsedSolidFile->Get(etid);
    if (!entry) return nullptr;
    auto loaded = std::make_unique<EntityTemplate>();
    if (!loaded->ParseFromString(entry->contents) || loaded->entity_template_id() != etid) {
        // Deletes the version file, so that the next start downloads the content again.
        std::error_code error;
        std::filesystem::remove(versionFile, error);
        throw std::runtime_error(fmt::format("Entity template {} is damaged", etid));
    }
    return loaded;
}

int EntityTemplateManager::IdOf(std::string_view name) const {
    const auto id = nameToId.find(name);
    return id == nameToId.end() ? -1 : id->second;
}

const EntityTemplate* EntityTemplateManager::GetEntityTemplateByNameThisIsExpensive(std::string_view name) const {
    if (!index) {
        logger.Error("Called GetEntityTemplateByNameThisIsExpensive when index was unset (maybe during a restart)");
        return nullptr;
    }
    const int id = IdOf(name);
    return id > 0 ? GetEntityTemplateById(id) : nullptr;
}

bool EntityTemplateManager::EntityTemplateExists(std::string_view name) const {
    if (!index) logger.Error("Called EntityTemplateExists when index was unset (maybe during a restart)");
    return IdOf(name) > 0;
}

std::vector<const EntityTemplate*> EntityTemplateManager::GetEntityTemplatesByTag(game::EntityTag tag,
                                                                                  bool includeAbstract) const {
    std::vector<const EntityTemplate*> result;
    if (!index) {
        logger.Error("No index was set in entity template manager");
        return result;
    }
    const auto& byTag = index->entity_template_by_tag();
    const auto tagged = byTag.find(game::IndexKey(tag));
    if (tagged == byTag.end()) return result;
    for (const int id : tagged->second.entity_template_ids()) {
        const EntityTemplate* record = GetEntityTemplateById(id);
        if (record && (includeAbstract || !record->components().derived().is_abstract())) result.push_back(record);
    }
    return result;
}

std::string EntityTemplateManager::GetEntityTemplateName(int etid) const {
    if (!index) {
        logger.Error("Called GetEntityTemplateName when index was unset (maybe during a restart)");
        return "INDEX_UNSET";
    }
    const auto name = index->entity_id_to_name().find(etid);
    return name == index->entity_id_to_name().end() ? "unknown" : name->second;
}

std::string EntityTemplateManager::GetEntityTemplateName(const EntityTemplate* record) const {
    if (record) return GetEntityTemplateName(record->entity_template_id());
    logger.Error("Called GetEntityTemplateName with null et, returning NULL_ET, {}",
                 index ? "index was set" : "index was null");
    return "NULL_ET";
}

platform::Task<bool> EntityTemplateManager::Init(std::filesystem::path folder) {
    if (const std::string sources = Environment::Current->Setting("ContentSources"); !sources.empty())
        co_return LoadFromCachedEditorContent(sources);
    versionFile = folder / ContentFiles::GameDataVersionFileName;
    const auto path = folder / ContentFiles::GameDataZipName;
    const bool isCurrent = co_await InitLazily(folder, false);
    // If the download has failed, opens the content of an earlier start. `loadedVersion` is empty if no content is
    // stored, or if a record in the stored content was found to be damaged.
    auto opened = loadedVersion ? OpenContent(path) : std::unexpected("There is no content yet");
    if (!opened && isCurrent) {
        // The file is damaged, but its version is the required one. So no later start would replace it. Download it
        // again now.
        logger.Error("{}, will force reload", opened.error());
        if (co_await InitLazily(folder, true)) opened = OpenContent(path);
    }
    if (!opened) {
        logger.Error("{}, will use the content packed with the game", opened.error());
        loadedVersion.reset();
        opened = OpenContent(PackedContentFolder() / ContentFiles::GameDataZipName);
    }
    if (!opened) {
        logger.Error("{}", opened.error());
        co_return false;
    }
    logger.Info("Finished index parse - found {} entity templates", index->entity_template_count());
    co_return true;
}

/// Returns the error if the file or any record in it cannot be parsed.
static std::optional<std::string> FindContentFault(const std::filesystem::path& path) {
    const auto content = std::make_shared<EntityTemplateManager>();
    if (const auto opened = content->OpenContent(path); !opened) return opened.error();
    try {
        for (const auto& [id, name] : content->Index()->entity_id_to_name()) (void)content->GetEntityTemplateById(id);
    } catch (const std::runtime_error& fault) {
        return fault.what();
    }
    return {};
}

bool EntityTemplateManager::LoadFromCachedEditorContent(const std::filesystem::path& sources) {
    auto set = LoadCachedEditorContent(sources, sources / "ids.tsv");
    if (set)
        InitFromContentLibrary(std::move(*set));
    else
        logger.Error("Failed to parse library: {}", set.error());
    return set.has_value();
}

platform::Task<bool> EntityTemplateManager::InitLazily(std::filesystem::path folder, bool force) {
    logger.Info("Initializing ET repo with lazy ETs at path {}", folder.string());
    const auto urlFor = [](const game::ApplicationVersion& version) {
        const auto& environment = *Environment::Current;
        return fmt::format("{}GameData-{}-{}.bin", environment.AssetPath(), ToVersionString(version),
                           environment.Platform);
    };
    const auto result = co_await ManifestManager::LoadFileDefinedInManifest(
        std::string(ContentFiles::GameDataManifestPath), versionFile, folder / ContentFiles::GameDataZipName, urlFor,
        force, &FindContentFault);
    loadedVersion = result.LoadedVersion;
    if (!result.succeeded) logger.Error("Failed to load game data zip file");
    co_return result.succeeded;
}

std::string EntityTemplateManager::DataVersionString() const {
    return loadedVersion ? ToVersionString(*loadedVersion) : "Local";
}

std::expected<void, std::string> EntityTemplateManager::OpenContent(const std::filesystem::path& path) {
    auto file = SolidFile::Open(path);
    if (!file) return std::unexpected(file.error());
    game::EntityTemplateIndex loaded;
    if (!file->IsComplete() || !loaded.ParseFromString(file->GlobalMeta()))
        return std::unexpected(path.string() + " is damaged");
    parsedSolidFile = std::move(*file);
    SetIndex(std::move(loaded));
    return {};
}

void EntityTemplateManager::InitFromContentLibrary(game::ContentSet library) {
    for (auto& [id, record] : *library.mutable_entity_templates()) {
        auto& known = loadedEntityTemplates[id];
        if (!known) known = std::make_unique<EntityTemplate>();
        *known = std::move(record); // replaces the record in place, since callers may have a pointer to it
    }
    logger.Info("Loaded from content library!");
    SetIndex(std::move(*library.mutable_index()));
    logger.Info("Initialized index!");
}

void EntityTemplateManager::SetIndex(game::EntityTemplateIndex loaded) {
    index = std::move(loaded);
    nameToId.clear();
    for (const auto& [id, name] : index->entity_id_to_name()) nameToId[name] = id;
}

} // namespace client
