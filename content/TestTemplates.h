#pragma once

#include "content/EntityTemplateManager.h"
#include "content/PackedContent.h"

namespace client {

/// Provides content records that a test defines: `records->Add(7, "e_tea", R"({"resource": {"maxValue": 9}})")`.
class TestTemplates : public game::IEntityTemplateProvider {
public:
    game::EntityTemplate& Add(int etid, const std::string& name, const std::string& components = "{}",
                              std::initializer_list<game::EntityTag> tags = {}) {
        auto& record = records[etid];
        record.set_entity_template_id(etid);
        const auto read = google::protobuf::util::JsonStringToMessage(components, record.mutable_components());
        if (!read.ok()) throw std::runtime_error(read.ToString());
        record.mutable_components()->mutable_derived();
        for (const auto tag : tags) record.add_tags(tag);
        names[etid] = name;
        return record;
    }

    const game::EntityTemplate* GetEntityTemplateById(int etid) const override {
        const auto record = records.find(etid);
        return record == records.end() ? nullptr : &record->second;
    }
    const game::EntityTemplate* GetEntityTemplateByNameThisIsExpensive(std::string_view name) const override {
        for (const auto& [etid, known] : names)
            if (known == name) return &records.at(etid);
        return nullptr;
    }
    bool EntityTemplateExists(std::string_view name) const override {
        return GetEntityTemplateByNameThisIsExpensive(name) != nullptr;
    }
    std::vector<const game::EntityTemplate*> GetEntityTemplatesByTag(game::EntityTag tag, bool) const override {
        std::vector<const game::EntityTemplate*> result;
        for (const auto& [etid, record] : records)
            if (std::ranges::count(record.tags(), tag)) result.push_back(&record);
        return result;
    }
    std::string GetEntityTemplateName(int etid) const override {
        const auto name = names.find(etid);
        return name == names.end() ? "unknown" : name->second;
    }

private:
    std::map<int, game::EntityTemplate> records;
    std::map<int, std::string> names;
};

/// Returns the content that is packed with the game.
inline std::shared_ptr<EntityTemplateManager> PackedTemplates() {
    auto templates = std::make_shared<EntityTemplateManager>();
    const auto opened = templates->OpenContent(PackedContentFolder() / "GameData.zip");
    if (!opened) throw std::runtime_error(opened.error());
    return templates;
}

} // namespace client
