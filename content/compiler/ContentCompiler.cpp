#include "content/compiler/ContentCompiler.h"

#include "app/util/HashUtils.h"
#include "app/util/SerializeDeterministically.h"
#include "content/compiler/ContentChecks.h"
#include "content/EntityTemplateIndex.h"
#include "content/SolidFile.h"

namespace client {

namespace json = boost::json;
using game::EntityTemplate;

namespace {

/// Adds to the child the fields that only the parent has, including those of nested objects. Returns false if the
/// parent has a non-empty object where the child has a value of another type.
bool Merge(json::object& child, const json::object& parent) {
    for (const auto& [key, value] : parent) {
        const auto childValue = child.find(key);
        if (childValue == child.end())
            child.emplace(key, value);
        else if (const auto* inherited = value.if_object(); inherited && !inherited->empty())
            if (!childValue->value().is_object() || !Merge(childValue->value().get_object(), *inherited)) return false;
    }
    return true;
}

std::unexpected<std::string> ErrorIn(const ContentSource& source, std::string_view problem) {
    return std::unexpected(fmt::format("{}: {} {}", source.fileName, source.name, problem));
}

/// Merges the fields of each parent into its children. Sorts the records so that each one comes after its parent.
std::expected<std::vector<ContentSource>, std::string> MergeParents(std::vector<ContentSource> sources) {
    std::deque<ContentSource> pendingSources(std::make_move_iterator(sources.begin()),
                                             std::make_move_iterator(sources.end()));
    std::vector<ContentSource> completeSources;
    completeSources.reserve(pendingSources.size());
    std::map<int, std::size_t> positions;
    for (std::size_t postponed = 0; !pendingSources.empty();) {
        ContentSource source = std::move(pendingSources.front());
        pendingSources.pop_front();
        if (const auto* parentId = source.data.if_contains("inherits")) {
            const auto parent = positions.find(parentId->is_int64() ? int(parentId->get_int64()) : 0);
            if (parent == positions.end()) {
                if (postponed++ == pendingSources.size())
                    return ErrorIn(source, "inherits from itself or has no parent");
                pendingSources.push_back(std::move(source));
                continue;
            }
            if (!Merge(source.data, completeSources[parent->second].data))
                return ErrorIn(source, "has a plain value where its parent has an object");
        }
        postponed = 0;
        positions[source.id] = completeSources.size();
        completeSources.push_back(std::move(source));
    }
    return completeSources;
}

std::expected<EntityTemplate, std::string> ParseRecord(const ContentSource& source) {
    EntityTemplate record;
    const std::string text = json::serialize(source.data);
    const auto status = google::protobuf::util::JsonStringToMessage(text, &record);
    if (!status.ok() || !record.has_components())
        return std::unexpected(fmt::format("Caught exception parsing entity template into protobuf {} {} -- {} -- {}",
                                           source.name, source.fileName,
                                           status.ok() ? "no components" : std::string(status.message()), text));
    *record.mutable_components()->mutable_derived() = {};
    return record;
}

using Records = std::vector<EntityTemplate*>;

/// Sorts the records that have a certain component by `number`. For each of them, calls `link` with the ids of the next
/// and the previous record; 0 if there is none.
template <class Has, class Number, class Link> void LinkNeighbours(Records records, Has has, Number number, Link link) {
    std::erase_if(records, [&](const EntityTemplate* record) { return !(record->components().*has)(); });
    std::ranges::stable_sort(records, {}, [&](const EntityTemplate* record) { return number(record->components()); });
    const auto idAt = [&](std::size_t i) { return i < records.size() ? records[i]->entity_template_id() : 0; };
    for (std::size_t i = 0; i < records.size(); ++i)
        link(*records[i]->mutable_components()->mutable_derived(), idAt(i + 1), i > 0 ? idAt(i - 1) : 0);
}

void SetDerivedFields(const Records& records) {
    std::map<int, int> stageOfLevel;
    for (EntityTemplate* record : records) {
        const auto hasTag = [&](game::EntityTag tag) { return std::ranges::count(record->tags(), tag) > 0; };
        const auto& components = record->components();
        if (components.resource().initial_values_size() > 0 && !hasTag(game::ResourceWithIV))
            record->add_tags(game::ResourceWithIV);
        record->mutable_components()->mutable_derived()->set_is_abstract(hasTag(game::Abstract));
        // If several stages contain the same level, the level belongs to the first of them.
        for (const int level : components.word_stage().word_levels())
            stageOfLevel.emplace(level, record->entity_template_id());
    }
    for (EntityTemplate* record : records)
        if (const auto stage = stageOfLevel.find(record->entity_template_id());
            stage != stageOfLevel.end() && record->components().has_word_level_reference())
            record->mutable_components()->mutable_derived()->set_word_level_stage_parent(stage->second);

    LinkNeighbours(
        records, &game::ComponentSet::has_word_level_reference,
        [](const game::ComponentSet& components) { return components.word_level_reference().level_id(); },
        [](game::DerivedComponent& derived, int next, int previous) {
            derived.set_next_word_level_id(next);
            derived.set_prev_word_level_id(previous);
        });
    LinkNeighbours(
        records, &game::ComponentSet::has_word_stage,
        [](const game::ComponentSet& components) { return components.word_stage().stage_id(); },
        [](game::DerivedComponent& derived, int next, int previous) {
            derived.set_next_word_stage_id(next);
            derived.set_prev_stage_id(previous);
        });
}

game::EntityTemplateIndex MakeIndex(const std::vector<ContentSource>& sources, const Records& records,
                                    platform::Time builtOn) {
    game::EntityTemplateIndex index;
    std::map<int, std::string> checkSums;
    for (const ContentSource& source : sources) {
        (*index.mutable_entity_id_to_name())[source.id] = source.name;
        checkSums[source.id] = source.fileCheckSum;
    }
    for (const EntityTemplate* record : records)
        for (const int tag : record->tags())
            (*index.mutable_entity_template_by_tag())[game::IndexKey(game::EntityTag(tag))].add_entity_template_ids(
                record->entity_template_id());
    std::string joinedCheckSums;
    for (const auto& checkSum : checkSums | std::views::values) joinedCheckSums += checkSum;
    index.set_content_hash(CreateMD5(joinedCheckSums));
    index.set_entity_template_count(int(records.size()));
    *index.mutable_built_on() = game::ToTimestamp(builtOn);
    return index;
}

} // namespace

std::expected<game::ContentSet, std::string> CompileContent(std::vector<ContentSource> sources,
                                                            platform::Time builtOn) {
    auto completeSources = MergeParents(std::move(sources));
    if (!completeSources) return std::unexpected(completeSources.error());
    game::ContentSet set;
    Records records;
    for (const ContentSource& source : *completeSources) {
        auto record = ParseRecord(source);
        if (!record) return std::unexpected(record.error());
        if (const std::string problem = FindContentError(record->components()); !problem.empty())
            return std::unexpected(fmt::format("{} ({}): {}", source.name, source.fileName, problem));
        auto& stored = (*set.mutable_entity_templates())[source.id];
        stored = std::move(*record);
        records.push_back(&stored);
    }
    SetDerivedFields(records);
    *set.mutable_index() = MakeIndex(*completeSources, records, builtOn);
    return set;
}

std::string PackContent(const game::ContentSet& set) {
    SolidFileBuilder builder;
    builder.AttachGlobalMeta(SerializeDeterministically(set.index()));
    std::map<int, const EntityTemplate*> records;
    for (const auto& [id, record] : set.entity_templates()) records[id] = &record;
    for (const auto& [id, record] : records) builder.AddEntry({id, SerializeDeterministically(*record), {}, {}});
    return builder.Build();
}

std::string VersionOf(std::string_view baseVersion, std::string_view bytes) {
    const std::uint64_t number = std::stoull(CreateMD5OfBytes(bytes).substr(0, 15), nullptr, 16);
    // The last part of the version is a hash of the content, with four to nine digits.
    constexpr std::uint64_t minNumber = 1000, maxNumber = 1'000'000'000;
    return fmt::format("{}{}", baseVersion.substr(0, baseVersion.rfind('.') + 1),
                       minNumber + number % (maxNumber - minNumber));
}

std::string VersionOf(std::string_view baseVersion, game::ContentSet set) {
    set.mutable_index()->clear_built_on();
    return VersionOf(baseVersion, PackContent(set));
}

std::string HashSchema() {
    std::map<std::string, std::string> files;
    const auto addFile = [&](this const auto& self, const google::protobuf::FileDescriptor& file) -> void {
        if (!files.emplace(file.name(), file.DebugString()).second) return;
        for (int i = 0; i < file.dependency_count(); ++i) self(*file.dependency(i));
    };
    addFile(*EntityTemplate::descriptor()->file());
    std::string schemaText;
    for (const auto& [name, text] : files) schemaText += text;
    return CreateMD5OfBytes(schemaText);
}

} // namespace client
