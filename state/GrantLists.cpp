#include "state/GrantLists.h"

#include "platform/core/Log.h"

namespace game {

using client::SafeGetInt;
using client::SafeGetString;

static const platform::Log parseLog("game.ParseUtils");

std::string ReplaceEntityTemplateNames(std::string text, const IEntityTemplateProvider& templates) {
    std::string result;
    size_t copiedLength = 0;
    for (size_t start = text.find("\"e_"); start != text.npos; start = text.find("\"e_", start)) {
        const size_t end = text.find('"', start + 1);
        if (end == text.npos) break;
        const std::string name = text.substr(start + 1, end - start - 1);
        if (const auto* record = templates.GetEntityTemplateByNameThisIsExpensive(name)) {
            result.append(text, copiedLength, start - copiedLength)
                .append(std::to_string(record->entity_template_id()));
            copiedLength = end + 1;
        } else {
            parseLog.Error("failed to lookup etid for {} - not replacing", name);
        }
        start = end + 1;
    }
    return result.append(text, copiedLength);
}

std::optional<GrantList> ParseGrantList(const std::string& json, const IEntityTemplateProvider& templates) {
    GenericGrantList list;
    const auto read = google::protobuf::util::JsonStringToMessage(ReplaceEntityTemplateNames(json, templates), &list);
    if (read.ok()) return std::move(*list.mutable_grants());
    parseLog.Error("Failed to parse grant list: {}", read.ToString());
    return std::nullopt;
}

bool ParseGrantList(const boost::json::array& values, const IEntityTemplateProvider& templates, GrantList& grants) {
    const auto fail = [](std::string_view error) {
        parseLog.Error("{}", error);
        return false;
    };
    for (const auto& value : values) {
        const auto* raw = value.if_object();
        if (!raw) return fail("Failed to parse grant - object wasn't a dictionary");
        const std::string name = SafeGetString(*raw, "grantSubjectId"), type = SafeGetString(*raw, "grantType");
        if (name.empty()) return fail("Failed to parse grant - no grant subject id was provided");
        if (!raw->contains("grantAmount")) return fail("Failed to parse grant, no grant amount was provided");
        if (type.empty()) return fail("Failed to parse grant, no grant type was provided");
        if (type != "ResourceGrant")
            return fail("Unsupported grant type, currently only resource grants are supported");
        const auto* record = templates.GetEntityTemplateByNameThisIsExpensive(name);
        if (!record) return fail(fmt::format("Failed to parse grant list - {} could not be found", name));
        *grants.Add() = MakeGrant(ResourceGrant, record->entity_template_id(), SafeGetInt(*raw, "grantAmount"));
    }
    return true;
}

} // namespace game
