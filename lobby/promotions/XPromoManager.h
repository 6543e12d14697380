#pragma once

#include "state/Grants.h"

namespace client {

struct Features;

/// A promotion of another game of the same company, as the service sends it.
struct XPromo {
    std::int64_t Id = 0, ToAppId = 0;
    platform::Time StartDate, EndDate;
    std::string DialogAsset, SplashImage, ActionUrl;
    std::string TitleText, HeaderText1, HeaderText2, RewardPrefix, RewardSuffix, RewardCTA, ButtonText;
    game::GrantList Grants;
    std::optional<game::RequirementSet> Requirements;
    int CooldownSeconds = 0;            // minimum time until the same promotion is shown again
    std::vector<std::string> Countries; // countries in which the promotion is shown; if empty, all

    bool IsLive(platform::Time now) const { return StartDate < now && now < EndDate; }
    bool IsCountryAllowed() const;
};

/// Holds the promotions of the company's other games.
class XPromoManager {
public:
    void Init();

    /// Returns the first promotion that this player may see now; null if there is none.
    const XPromo* GetXPromo() const;

private:
    std::vector<XPromo> promotions;
};

void RegisterPromotions(Features& features);

} // namespace client
