#include "rewarded/play/RewardedCatalog.h"

#include "platform/core/Log.h"
#include "state/RequirementsJson.h"

namespace client {

namespace {

/// Parses the requirements, which are a JSON object inside a string. An empty string means that there are none.
std::optional<game::RequirementSet> ParseRequirements(const json::object& members, const game::LivePlayer* player) {
    const std::string text = SafeGetString(members, "Requirements");
    if (text.empty()) return game::RequirementSet();
    const auto raw = ParseJsonObject(text);
    if (!raw) return {};
    return game::ParseRequirementSet(*raw, player);
}

/// Adds the offer to the app. Returns an empty text, or an error message if the offer is invalid.
std::string AddOffer(RewardedApp& app, const json::object& members, const game::LivePlayer* player) {
    auto requirements = ParseRequirements(members, player);
    RewardedOffer offer{.AppId = app.Id,
                        .Id = SafeGetLong(members, "OfferId"),
                        .Description = SafeGetString(members, "Description"),
                        .Coins = SafeGetInt(members, "GrantAmount"),
                        .DurationSeconds = SafeGetInt(members, "DurationSeconds"),
                        .IsHidden = SafeGetBool(members, "Hidden")};
    if (offer.Id < 1) return "invalid id";
    if (offer.Description.empty()) return "invalid description";
    if (offer.Coins < 1 && !offer.IsHidden) return "invalid grant amount";
    if (!requirements) return "invalid requirements";
    offer.Requirements = *std::move(requirements);
    app.Offers.push_back(std::move(offer));
    return "";
}

std::string AddApp(RewardedCatalog& catalog, const json::object& members, const game::LivePlayer* player) {
    auto requirements = ParseRequirements(members, player);
    RewardedApp app{.Id = SafeGetLong(members, "AppId"),
                    .TarnwickAppId = SafeGetLong(members, "TarnwickAppId", -1),
                    .Name = SafeGetString(members, "AppDisplayName"),
                    .AndroidClickUrl = SafeGetString(members, "AndroidClickUrl")};
    if (app.Id < 1) return "invalid id";
    if (app.Name.empty()) return "invalid name";
    for (const char* bundle : {"IOSBundleName", "AndroidBundleName"})
        if (SafeGetString(members, bundle).empty()) return fmt::format("invalid {}", bundle);
    if (!requirements) return "invalid requirements";
    app.Requirements = *std::move(requirements);
    if (const auto* offers = SafeGetList(members, "Offers"))
        for (const json::value& offer : *offers) {
            const std::string problem = offer.is_object() ? AddOffer(app, offer.get_object(), player) : "not an object";
            if (!problem.empty()) logger.Error("Failed to parse rewarded app offer - {}", problem);
        }
    catalog.push_back(std::move(app));
    return "";
}

/// Converts dollars to cents. Half a cent is rounded to the nearest even number.
int ToPennies(double dollars) { return int(std::nearbyint(float(dollars) * 100.f)); }

/// Returns the URL of the logo. If there is none, returns that of the gift card's picture.
std::string LogoOf(const json::array& images) {
    std::string logo, card;
    for (const json::value& image : images) {
        const std::string type = SafeGetString(image.as_object(), "type");
        if (type == "logo") logo = SafeGetString(image.as_object(), "src");
        if (type == "card") card = SafeGetString(image.as_object(), "src");
    }
    return logo.empty() ? card : logo;
}

std::optional<double> Dollars(const json::object& members, std::string_view key) {
    const json::value* found = members.if_contains(key);
    const double value = found && found->is_number() ? found->to_number<double>() : -1;
    return value >= 0 ? std::optional(value) : std::nullopt;
}

/// Parses a gift card, which is a JSON object inside a string.
std::optional<GiftCard> ParseCard(const json::value& raw) {
    const auto details = raw.is_string() ? ParseJsonObject(raw.get_string())
                                         : std::expected<json::object, std::string>(std::unexpected("not a string"));
    const auto* product = details ? SafeGetDict(*details, "product") : nullptr;
    const auto* prices = product ? SafeGetList(*product, "skus") : nullptr;
    const auto* images = product ? SafeGetList(*product, "images") : nullptr;
    if (!prices || prices->empty() || !prices->front().is_object() || !images ||
        !std::ranges::all_of(*images, &json::value::is_object))
        return {};
    const auto minPrice = Dollars(prices->front().get_object(), "min"),
               maxPrice = Dollars(prices->front().get_object(), "max");
    if (!minPrice || !maxPrice || *minPrice > *maxPrice) return {};
    return GiftCard{.ProductId = SafeGetString(*product, "id"),
                    .Name = SafeGetString(*product, "name"),
                    .LogoUrl = LogoOf(*images),
                    .MinPennies = std::max(100, ToPennies(*minPrice)),
                    .MaxPennies = ToPennies(*maxPrice)};
}

} // namespace

RewardedCatalog ParseRewardedCatalog(const json::array& apps, const game::LivePlayer* player) {
    RewardedCatalog catalog;
    for (const json::value& app : apps) {
        const std::string problem = app.is_object() ? AddApp(catalog, app.get_object(), player) : "not an object";
        if (!problem.empty()) logger.Error("Failed to parse rewarded app - {}", problem);
    }
    return catalog;
}

int RewardedPlayConfig::PenniesFor(std::int64_t coins) const {
    return CoinsPerPenny > 0 ? int(coins / CoinsPerPenny) : 0;
}

std::optional<RewardedPlayConfig> RewardedPlayConfig::Parse(const json::object& members) {
    const auto fail = [](std::string_view problem) {
        logger.Error("Failed to parse config - {}", problem);
        return std::nullopt;
    };
    RewardedPlayConfig config{.CoinsPerPenny = SafeGetInt(members, "CoinsPerPenny", -1)};
    if (SafeGetLong(members, "RedeemRateSeconds", -1) < 0) return fail("invalid redeem rate seconds");
    if (config.CoinsPerPenny < 0) return fail("invalid coins per penny");
    const auto* giftCards = SafeGetDict(members, "GiftCardConfig");
    if (!giftCards) return fail("missing GiftCardConfig");
    config.UseCustomProductIcons = SafeGetBool(*giftCards, "UseCustomProductIcons");
    for (const auto& [campaign, id, minValueKey] :
         {std::tuple(&config.AnyCard, "MultiProductCampaignId", "MultiProductRewardMinValuePennies"),
          std::tuple(&config.Donation, "DonationProductCampaignId", "DonationProductRewardMinValuePennies")}) {
        if (!giftCards->contains(id) || !giftCards->contains(minValueKey))
            return fail(fmt::format("missing {} or {}", id, minValueKey));
        *campaign = {SafeGetString(*giftCards, id), SafeGetInt(*giftCards, minValueKey)};
    }
    const auto* products = SafeGetDict(*giftCards, "IndividualProductDetails");
    if (!products) return fail("missing product details");
    for (const auto& [key, raw] : *products) {
        auto card = ParseCard(raw);
        if (!card) return fail(fmt::format("failed to parse product {}", std::string_view(key)));
        config.Cards.push_back(*std::move(card));
    }
    return config;
}

} // namespace client
