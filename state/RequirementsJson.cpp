#include "state/RequirementsJson.h"

#include "app/GameState.h"
#include "app/util/StringUtils.h"
#include "platform/core/Log.h"

namespace game {

using client::SafeGetInt;
using client::SafeGetList;
using client::SafeGetString;

namespace {

const platform::Log logger("game.Requirement");

/// Enumerations are written by name; a number stands for the value itself.
template <class Enum, class Parse> std::optional<Enum> ReadEnum(const std::string& text, Parse parse) {
    Enum value{};
    if (parse(text, &value)) return value;
    if (const auto number = client::ParseNumber<int>(text)) return Enum(*number);
    return std::nullopt;
}

int FindSubject(const std::string& name) {
    const auto* record = client::GameState::Player->Templates().GetEntityTemplateByNameThisIsExpensive(name);
    if (!record) logger.Error("Failed to find entity template by name {}", name);
    return record ? record->entity_template_id() : 0;
}

} // namespace

std::optional<Requirement> ParseRequirement(const boost::json::object& raw) {
    const std::string type = SafeGetString(raw, "requirementType"), check = SafeGetString(raw, "checkType");
    const auto requirementType = ReadEnum<RequirementType>(type, RequirementType_Parse);
    if (!requirementType) {
        logger.Error("Failed to parse {}{}",
                     type.empty() ? "requirement - missing requirement type" : "req type - unknown ", type);
        return std::nullopt;
    }
    const auto checkType = ReadEnum<RequirementCheckType>(check, RequirementCheckType_Parse);
    if (!checkType) {
        logger.Error("Failed to parse {}{}",
                     check.empty() ? "requirement - missing check type" : "check type - unknown ", check);
        return std::nullopt;
    }
    Requirement requirement;
    requirement.set_requirement_type(*requirementType);
    requirement.set_check_type(*checkType);
    requirement.set_check_subject(SafeGetString(raw, "checkSubject"));
    requirement.set_check_amount(SafeGetInt(raw, "checkAmount"));
    if (client::GameState::Player && requirement.check_subject().starts_with("e_"))
        requirement.set_check_subject_id(FindSubject(requirement.check_subject()));
    if (const auto* parts = SafeGetList(raw, "subRequirements"))
        *requirement.mutable_sub_requirements() = ParseRequirements(*parts);
    return requirement;
}

RequirementList ParseRequirements(const boost::json::array& raw) {
    RequirementList result;
    for (const auto& element : raw) {
        if (!element.is_object())
            logger.Error("Requirement was not an object");
        else if (auto requirement = ParseRequirement(element.get_object()))
            *result.Add() = std::move(*requirement);
    }
    return result;
}

RequirementSet ParseRequirementSet(const boost::json::object& raw) {
    const auto list = [&](std::string_view key) {
        const auto* elements = SafeGetList(raw, key);
        return elements ? ParseRequirements(*elements) : RequirementList();
    };
    RequirementSet set;
    *set.mutable_advance() = list("Advance");
    *set.mutable_unlock() = list("Unlock");
    *set.mutable_visible() = list("Visible");
    *set.mutable_skip() = list("Skip");
    *set.mutable_cost() = list("Cost");
    return set;
}

} // namespace game
