#include "lobby/motd/MOTD.h"

#include "app/GameState.h"
#include "app/PlayerPreferencesManager.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "app/util/Lists.h"
#include "platform/core/Dates.h"
#include "platform/scene/FieldTypes.h"
#include "state/Grants.h"
#include "state/RequirementsJson.h"

namespace client {

namespace {

template <class T> using ParseResult = std::expected<T, std::string>;

template <class... Args> auto MakeError(fmt::format_string<Args...> text, Args&&... args) {
    return std::unexpected(fmt::format(text, std::forward<Args>(args)...));
}

/// Returns the enum value with exactly this name; empty if there is none.
template <class E> std::optional<E> ParseEnumValue(std::string_view name) {
    const auto names = platform::NamesOfValues<E>();
    const auto found = std::ranges::find(names, name);
    return name.empty() || found == names.end() ? std::nullopt : std::optional(E(found - names.begin()));
}

ParseResult<game::Grant> ParseGrant(const json::value& element, std::int64_t id, const game::LivePlayer& player) {
    const json::object* raw = element.if_object();
    if (!raw) return MakeError("Grant was not a dictionary {}", id);
    const std::string name = SafeGetString(*raw, "entity_template_id"), type = SafeGetString(*raw, "grant_type");
    if (name.empty()) return MakeError("ETID not set {}", id);
    const auto* record = player.Templates().GetEntityTemplateByNameThisIsExpensive(name);
    if (!record) return MakeError("Failed to find entity template by id {}", name);
    if (!game::FindComponent<game::ResourceComponent>(record))
        return MakeError("Failed to find a resource to grant {}", name);
    const int amount = SafeGetInt(*raw, "amount");
    if (amount < 1) return MakeError("Amount was missing or zero {}", id);
    if (type.empty() || type == "ResourceGrant")
        return game::MakeGrant(game::ResourceGrant, record->entity_template_id(), amount);
    if (type != "ExpiringResourceGrant") return MakeError("Unhandled grant type specified: {} - {}", type, id);
    const int seconds = SafeGetInt(*raw, "expiring_seconds");
    if (seconds < 1) return MakeError("expiring_seconds was missing or zero {}", id);
    return game::MakeGrant(game::ExpiringResourceGrant, record->entity_template_id(), amount, seconds);
}

/// Returns an error text if the message lacks something that its template or its button requires, such as a URL;
/// otherwise none.
std::optional<std::string> FindContradiction(const MOTD& motd) {
    using enum MOTDTemplateType;
    const bool isRewarded = motd.Template == RewardedBody || motd.Template == ImageRewardedBody;
    if (motd.ActionType == MOTDActionType::URL && !motd.ActionUrl.starts_with("https://"))
        return "Action type was url, but no url was present";
    if ((motd.Template == Image || motd.Template == ImageRewardedBody) && motd.ImageUrl.empty())
        return "Template time was image, but no image url was present";
    if (!motd.Grants.empty() && !motd.RewardOnOpen && motd.ActionType == MOTDActionType::None)
        return fmt::format("MOTD had grants but no way to claim it {}", motd.Id);
    if (isRewarded && motd.Grants.empty()) return "MOTD was rewarded, but no grants were present";
    return std::nullopt;
}

} // namespace

ParseResult<MOTD> MOTD::Parse(const json::object& message, const game::LivePlayer& player) {
    const std::int64_t liveDate = SafeGetLong(message, "LiveDate");
    if (liveDate < 1) return MakeError("Failed to parse MOTD, missing live date");
    MOTD motd;
    motd.Id = SafeGetLong(message, "Id");
    if (motd.Id <= 0) return MakeError("Failed to parse MOTD, missing id");
    motd.LiveDate = FromUnixTime(liveDate);

    json::object raw = message;
    if (const std::string payload = SafeGetString(message, "JsonPayload"); !payload.empty()) {
        auto inner = ParseJsonObject(payload);
        if (!inner) return MakeError("payload was messed up {} - {}", motd.Id, payload);
        raw = std::move(*inner);
    }
    if (const std::int64_t end = SafeGetLong(raw, "ExpiresDate"); end > 0) motd.ExpiresDate = FromUnixTime(end);
    motd.SupportedLocales = SafeGetStringList(raw, "SupportedLocales", std::vector<std::string>(), false).value();
    motd.Duration = SafeGetInt(raw, "Duration", motd.Duration);
    motd.FormerId = SafeGetLong(raw, "FormerId");
    for (const auto& [key, field] : {std::pair("Header", &MOTD::Header),
                                     {"Body", &MOTD::Body},
                                     {"ActionText", &MOTD::ActionText},
                                     {"ActionUrl", &MOTD::ActionUrl},
                                     {"ImageUrl", &MOTD::ImageUrl},
                                     {"BadgeText", &MOTD::BadgeLabel},
                                     {"RewardsLabel", &MOTD::RewardsLabel}})
        motd.*field = SafeGetString(raw, key);
    for (const auto& [key, field] : {std::pair("ShowRays", &MOTD::ShowRays),
                                     {"ShowRewardsSection", &MOTD::ShowRewardsSection},
                                     {"AlwaysLive", &MOTD::AlwaysLive},
                                     {"RewardOnOpen", &MOTD::RewardOnOpen},
                                     {"ShowPostedOn", &MOTD::ShowPostedOn}})
        motd.*field = SafeGetBool(raw, key, motd.*field);

    const std::string layout = SafeGetString(raw, "Template"), action = SafeGetString(raw, "ActionType");
    if (layout.empty()) return MakeError("Motd {} was missing a template", motd.Id);
    if (const auto* requirements = SafeGetDict(raw, "Requirements"))
        motd.Requirements = game::ParseRequirementSet(*requirements, &player);
    const auto knownLayout = ParseEnumValue<MOTDTemplateType>(layout);
    if (!knownLayout) return MakeError("Unknown template type {}", layout);
    const auto knownAction = action.empty() ? MOTDActionType::None : ParseEnumValue<MOTDActionType>(action);
    if (!knownAction) return MakeError("Unknown action type {}", action);
    motd.Template = *knownLayout;
    motd.ActionType = *knownAction;

    if (const auto* grants = SafeGetList(raw, "Grants"))
        for (const json::value& element : *grants) {
            auto grant = ParseGrant(element, motd.Id, player);
            if (!grant) return std::unexpected(grant.error());
            motd.Grants.push_back(std::move(*grant));
        }
    if (auto contradiction = FindContradiction(motd)) return std::unexpected(*contradiction);
    return motd;
}

bool MOTD::IsLive() const { return LiveDate < GameTime::Now(); }

bool MOTD::IsExpired() const {
    if (ExpiresDate) return *ExpiresDate < GameTime::Now();
    return Duration >= 1 && GameTime::Now() - LiveDate > std::chrono::days(Duration);
}

bool MOTD::IsRelevantToPlayer() const {
    if (!SupportedLocales.empty() && !Contains(SupportedLocales, ServiceLocator::Preferences->Locale())) return false;
    return AlwaysLive || LiveDate >= game::ToTime(GameState::Player->record.install_date());
}

bool MOTD::HasBeenSeen() const {
    const auto& seen = GameState::Player->record.seen_motds();
    return Contains(seen, Id) || Contains(seen, FormerId);
}

bool MOTD::WasRewarded() const {
    const auto& rewarded = GameState::Player->record.rewarded_motds();
    return Contains(rewarded, Id) || Contains(rewarded, FormerId);
}

} // namespace client
