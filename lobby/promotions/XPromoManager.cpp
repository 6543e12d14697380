#include "lobby/promotions/XPromoManager.h"

#include "app/GameState.h"
#include "app/net/HttpRequestManager.h"
#include "app/TimeManager.h"
#include "app/util/Json.h"
#include "content/KnownETs.h"
#include "lobby/promotions/XPromoCommands.h"
#include "lobby/promotions/XPromoDialog.h"
#include "platform/core/Dates.h"
#include "platform/core/Log.h"
#include "state/Feature.h"
#include "state/Grants.h"
#include "state/RequirementsJson.h"
#include "ui/Features.h"
#include "ui/places/PlannedPrompts.h"

namespace client {

namespace {

constexpr std::string_view dialogLayout = "UI/Dialogs/XPromoDialog";

std::expected<game::Grant, std::string> ParseReward(const json::object& raw) {
    const std::string name = SafeGetString(raw, "grantSubjectId");
    const auto* resource = GameState::Player->Templates().GetEntityTemplateByNameThisIsExpensive(name);
    if (!resource || !resource->components().has_resource()) return std::unexpected("no resource called " + name);
    const int amount = SafeGetInt(raw, "grantAmount");
    if (amount <= 0) return std::unexpected("missing or invalid amount of " + name);
    return game::MakeGrant(game::ResourceGrant, resource->entity_template_id(), amount);
}

std::expected<XPromo, std::string> ParsePromotion(const json::object& raw) {
    XPromo promo{.Id = SafeGetLong(raw, "Id"), .ToAppId = SafeGetLong(raw, "ToAppId")};
    const std::int64_t start = SafeGetLong(raw, "StartTime"), end = SafeGetLong(raw, "EndTime");
    if (promo.Id < 1 || start < 1 || end < 1) return std::unexpected("missing id or time");
    promo.StartDate = platform::FromUnixTime(start);
    promo.EndDate = platform::FromUnixTime(end);

    const auto payload = ParseJsonObject(SafeGetString(raw, "JsonPayload"));
    if (!payload) return std::unexpected(payload.error());
    promo.DialogAsset = SafeGetString(*payload, "Prefab");
    promo.SplashImage = SafeGetString(*payload, "SplashImage");
    promo.ActionUrl = SafeGetString(*payload, "ActionUrl");
    if (promo.DialogAsset != dialogLayout) return std::unexpected("unknown dialog layout");
    if (!IsSafeAddress(promo.ActionUrl) || !IsSafeAddress(promo.SplashImage))
        return std::unexpected("missing or unsafe URL");
    promo.TitleText = SafeGetString(*payload, "TitleText");
    promo.HeaderText1 = SafeGetString(*payload, "HeaderText1");
    promo.HeaderText2 = SafeGetString(*payload, "HeaderText2");
    promo.RewardPrefix = SafeGetString(*payload, "RewardPrefix");
    promo.RewardSuffix = SafeGetString(*payload, "RewardSuffix");
    promo.RewardCTA = SafeGetString(*payload, "RewardCTA");
    promo.ButtonText = SafeGetString(*payload, "ButtonText");
    promo.CooldownSeconds = SafeGetInt(*payload, "CooldownSeconds");
    promo.Countries = *SafeGetStringList(*payload, "Countries", std::vector<std::string>(), false);

    const json::array* rewards = SafeGetList(*payload, "Rewards");
    for (const json::value& value : rewards ? *rewards : json::array()) {
        const auto* reward = value.if_object();
        const auto grant = reward ? ParseReward(*reward) : std::unexpected("a reward is not an object");
        if (!grant) return std::unexpected(grant.error());
        promo.Grants.Add()->CopyFrom(*grant);
        if (const auto* requirements = SafeGetDict(*reward, "Requirements"))
            promo.Requirements = game::ParseRequirementSet(*requirements, &*GameState::Player);
    }
    return promo;
}

} // namespace

bool XPromo::IsCountryAllowed() const {
    return Countries.empty() || (GameState::GeoIp && std::ranges::count(Countries, GameState::GeoIp->country_iso()));
}

void XPromoManager::Init() {
    const std::string& configuration = GameState::ProductConfiguration.x_promos_configuration();
    if (configuration.empty()) return;
    boost::system::error_code error;
    const json::value list = json::parse(configuration, error);
    if (error || !list.is_array()) return logger.Error("Invalid list of promotions: {}", error.message());
    for (const json::value& raw : list.get_array()) {
        auto promo = raw.is_object() ? ParsePromotion(raw.get_object()) : std::unexpected("not an object");
        if (!promo)
            logger.Error("Failed to parse XPromo: {}", promo.error());
        else if (promo->IsLive(GameTime::Now()))
            promotions.push_back(*std::move(promo));
    }
}

const XPromo* XPromoManager::GetXPromo() const {
    if (!GameState::Player || !Feature::IsUnlocked(KnownETs::FeatureXPromo)) return nullptr;
    const game::LivePlayer& player = *GameState::Player;
    const platform::Time now = GameTime::Now();
    const auto isOffered = [&](const XPromo& promo) {
        const auto& lastImpressions = player.record.xpromo_cooldown();
        const auto lastImpression = lastImpressions.find(promo.Id);
        const bool isOnCooldown = lastImpression != lastImpressions.end() &&
                                  platform::ToUnixTime(now) - double(lastImpression->second) < promo.CooldownSeconds;
        return promo.IsLive(now) && promo.IsCountryAllowed() && !isOnCooldown &&
               !std::ranges::count(player.record.claimed_xpromos(), promo.Id) &&
               (!promo.Requirements || CheckVisibleAndUnlocked(&*promo.Requirements, player, now));
    };
    const auto found = std::ranges::find_if(promotions, isOffered);
    return found == promotions.end() ? nullptr : &*found;
}

void RegisterPromotions(Features& features) {
    game::AddXPromoCommands(*features.commands);
    features.Manager(ServiceLocator::XPromo);
    features.Layout<XPromoDialog>(std::string(dialogLayout));
    features.Layout<VaravXpromoDialog>("UI/Dialogs/VaravXpromo/VaravXpromoDialog");
    features.Layout<VaravXpromoDialog>("UI/Dialogs/VaravXpromo/VaravXpromoDialogIncentivized");
    PlannedPrompts& prompts = PlannedPrompts::Get();
    prompts.Add(KnownETs::FeatureXPromo,
                {.isAvailable = [](auto&) { return ServiceLocator::XPromo && ServiceLocator::XPromo->GetXPromo(); },
                 .show = []() -> platform::Task<bool> {
                     const XPromo* promotion = ServiceLocator::XPromo->GetXPromo();
                     if (!promotion) co_return false;
                     co_return co_await XPromoDialog::Display(*promotion);
                 },
                 .isRateLimited = false,
                 .after = AfterPrompt::More});
    prompts.Add(KnownETs::FeatureVaravPromo, {.isAvailable = [](auto&) { return VaravXpromoDialog::ShouldDisplay(); },
                                              .show = &VaravXpromoDialog::Display});
}

} // namespace client
