#include "content/compiler/EditorContent.h"

#include "app/util/GameFile.h"
#include "platform/core/Log.h"

namespace client {

namespace {

const platform::Log editorLog("client.EntityTemplateCompiler");

bool IsCurrent(const std::filesystem::path& cache, const std::filesystem::path& sources) {
    if (!std::filesystem::exists(cache)) return false;
    const auto compiledTime = std::filesystem::last_write_time(cache);
    return std::ranges::none_of(GatherFiles(sources, false), [&](const auto& file) {
        return std::filesystem::last_write_time(file) > compiledTime;
    });
}

} // namespace

std::expected<game::ContentSet, std::string> LoadCachedEditorContent(const std::filesystem::path& sources,
                                                                     const std::filesystem::path& ids,
                                                                     bool ignoreEditorCache) {
    const auto cache = sources / ".CachedContentLib";
    if (!ignoreEditorCache && IsCurrent(cache, sources)) {
        game::ContentSet set;
        const auto bytes = ReadAllText(cache);
        if (bytes && !bytes->empty() && set.ParseFromString(*bytes)) return set;
        editorLog.Error("Caught exception parsing from library, automatically regenerating - exception was {}",
                        bytes ? "not a content set" : bytes.error());
    }
    editorLog.Info("Beginning load from {}", sources.string());
    const auto idTable = ContentIds::Read(ids);
    if (!idTable) return std::unexpected(idTable.error());
    auto contentSources = ReadContentSources(sources, *idTable);
    if (!contentSources) return std::unexpected(contentSources.error());
    editorLog.Info("Beginning merge and protobuf parse from {} found {} total entity templates", sources.string(),
                   contentSources->size());
    auto set = CompileContent(std::move(*contentSources), platform::UtcClock::now());
    if (!set) return set;
    editorLog.Info("Finished parsing entity templates, final library contains {}", set->entity_templates_size());
    if (const auto written = WriteAllText(cache, set->SerializeAsString()); !written)
        return std::unexpected(written.error());
    return set;
}

} // namespace client
