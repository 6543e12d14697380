#include "state/RequirementsJson.h"

#include "platform/core/Log.h"
#include "state/JsonEnum.h"

namespace game {

namespace {

const platform::Log requirementLog("game.Requirement");

template <class Enum> std::optional<Enum> ReadType(const boost::json::object& raw, const char* key, const char* missing,
                                                   const char* typeLabel) {
    const std::string name = client::SafeGetString(raw, key);
    const auto type = ParseEnum<Enum>(name);
    if (name.empty())
        requirementLog.Error("Failed to parse requirement - missing {}", missing);
    else if (!type)
        requirementLog.Error("Failed to parse {} - unknown {}", typeLabel, name);
    return name.empty() ? std::nullopt : type;
}

} // namespace

std::optional<Requirement> ParseRequirement(const boost::json::object& raw, const LivePlayer* player) {
    const auto type = ReadType<RequirementType>(raw, "requirementType", "requirement type", "req type");
    if (!type) return {};
    const auto check = ReadType<RequirementCheckType>(raw, "checkType", "check type", "check type");
    if (!check) return {};

    Requirement requirement;
    requirement.set_requirement_type(*type);
    requirement.set_check_type(*check);
    requirement.set_check_subject(client::SafeGetString(raw, "checkSubject"));
    requirement.set_check_amount(client::SafeGetInt(raw, "checkAmount"));
    if (const std::string& name = requirement.check_subject(); player && name.starts_with("e_")) {
        if (const auto* subject = player->Templates().GetEntityTemplateByNameThisIsExpensive(name))
            requirement.set_check_subject_id(subject->entity_template_id());
        else
            requirementLog.Error("Failed to find entity template by name {}", name);
    }
    if (const auto* operands = client::SafeGetList(raw, "subRequirements"))
        for (const auto& operand : *operands)
            if (const auto* object = operand.if_object())
                if (auto parsed = ParseRequirement(*object, player))
                    *requirement.add_sub_requirements() = std::move(*parsed);
    return requirement;
}

RequirementList ParseRequirements(const boost::json::array& raw, const LivePlayer* player) {
    RequirementList list;
    for (const auto& value : raw) {
        const auto* object = value.if_object();
        if (!object) {
            requirementLog.Error("Requirement was not an object");
            continue;
        }
        if (auto parsed = ParseRequirement(*object, player)) *list.Add() = std::move(*parsed);
    }
    return list;
}

RequirementSet ParseRequirementSet(const boost::json::object& raw, const LivePlayer* player) {
    RequirementSet set;
    const auto read = [&](const char* key, RequirementList& list) {
        if (const auto* values = client::SafeGetList(raw, key)) list = ParseRequirements(*values, player);
    };
    read("Advance", *set.mutable_advance());
    read("Unlock", *set.mutable_unlock());
    read("Visible", *set.mutable_visible());
    read("Skip", *set.mutable_skip());
    read("Cost", *set.mutable_cost());
    return set;
}

} // namespace game
