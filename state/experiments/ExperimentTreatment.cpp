#include "state/experiments/ExperimentTreatment.h"

#include "platform/core/Log.h"
#include "state/RequirementsJson.h"

namespace client {

namespace {

const platform::Log treatmentLog("client.RemoteConfigurationManager");

/// Parses a JSON array. Returns null if the text is anything else.
json::value ParseList(const std::string& text) {
    boost::system::error_code error;
    json::value value = json::parse(text, error);
    return !error && value.is_array() ? value : json::value();
}

std::optional<std::vector<ExperimentTreatment>> ParseTreatments(const std::string& name, const std::string& text) {
    if (text.empty()) {
        treatmentLog.Error("Experiment {} had empty treatments", name);
        return std::nullopt;
    }
    const json::value list = ParseList(text);
    if (list.is_null() || list.get_array().empty()) {
        treatmentLog.Error("Experiment {} had no treatments", name);
        return std::nullopt;
    }
    std::vector<ExperimentTreatment> treatments;
    for (const auto& element : list.get_array()) {
        if (!element.is_object()) {
            treatmentLog.Error("Failed to parse {} raw treatment was null/not a dictionary", name);
            return std::nullopt;
        }
        auto treatment = ExperimentTreatment::Parse(element.get_object(), int(treatments.size()) + 1);
        if (!treatment) {
            treatmentLog.Error("Failed to parse {} - treatment failed to parse", name);
            return std::nullopt;
        }
        treatments.push_back(std::move(*treatment));
    }
    return treatments;
}

std::optional<game::RequirementList> ParseRequirements(const std::string& name, const std::string& text,
                                                       const game::LivePlayer& player) {
    game::RequirementList requirements;
    if (text.empty()) return requirements;
    const json::value list = ParseList(text);
    if (list.is_null()) {
        treatmentLog.Error("{} failed to parse experiment requirements , was not a list", name);
        return std::nullopt;
    }
    for (const auto& element : list.get_array()) {
        const auto* raw = element.if_object();
        auto requirement = raw ? game::ParseRequirement(*raw, &player) : std::nullopt;
        if (!requirement) {
            treatmentLog.Error("{} failed to parse experiment requirements {}", name,
                               raw ? "- requirement failed to parse" : ", requirement was not a dict");
            treatmentLog.Error("{} failed to parse all requirements, not a valid experiment", name);
            return std::nullopt;
        }
        *requirements.Add() = std::move(*requirement);
    }
    return requirements;
}

} // namespace

std::optional<ExperimentTreatment> ExperimentTreatment::Parse(const json::object& raw, int treatmentNumber) {
    ExperimentTreatment treatment{.TreatmentNumber = treatmentNumber, .Weight = SafeGetInt(raw, "Weight")};
    if (treatment.Weight < 0) {
        treatmentLog.Error("Failed to parse experiment treatment - negative weight");
        return std::nullopt;
    }
    const auto* changes = SafeGetList(raw, "RemoteConfigChanges");
    if (!changes || changes->empty()) {
        treatmentLog.Error("Failed to parse experiment treatment - config changes was null or empty");
        return std::nullopt;
    }
    for (const auto& element : *changes) {
        const auto* change = element.if_object();
        if (!change) {
            treatmentLog.Error("Failed to parse experiment treatment, remote config change was not a dictionary");
            return std::nullopt;
        }
        const std::string key = SafeGetString(*change, "RemoteConfigKey"), value = SafeGetString(*change, "NewValue");
        if (key.empty() || value.empty()) {
            treatmentLog.Error("Failed to parse experiment treatment, {} was empty {}",
                               key.empty() ? "remote key" : "override value", key);
            return std::nullopt;
        }
        treatment.RemoteConfigurationOverrides[key] = value;
    }
    return treatment;
}

std::optional<ExperimentRules> ExperimentRules::Parse(const std::string& name,
                                                      const game::ExperimentConfiguration& configuration,
                                                      const game::LivePlayer& player) {
    auto treatments = ParseTreatments(name, configuration.treatments_raw());
    if (!treatments) return std::nullopt;
    auto requirements = ParseRequirements(name, configuration.requirements_raw(), player);
    if (!requirements) return std::nullopt;
    return ExperimentRules{std::move(*treatments), std::move(*requirements)};
}

int ExperimentRules::AssignTreatment(std::mt19937& random) const {
    std::int64_t total = 0;
    for (const auto& treatment : treatments) total += treatment.Weight;
    if (total == 0) return 0;
    auto drawn = std::uniform_int_distribution<std::int64_t>(0, total - 1)(random);
    for (const auto& treatment : treatments) {
        if (drawn < treatment.Weight) return treatment.TreatmentNumber;
        drawn -= treatment.Weight;
    }
    return 0;
}

} // namespace client
