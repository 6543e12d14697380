#pragma once

#include "state/Grants.h"

namespace client {

struct Features;

/// An invitation to install another game of the makers, as their service sends it.
struct XPromo {
    std::int64_t Id = 0, ToAppId = 0;
    platform::Time StartDate, EndDate;
    std::string DialogAsset, SplashImage, ActionUrl;
    std::string TitleText, HeaderText1, HeaderText2, RewardPrefix, RewardSuffix, RewardCTA, ButtonText;
    game::GrantList Grants;
    std::optional<game::RequirementSet> Requirements;
    int CooldownSeconds = 0;            // between two showings
    std::vector<std::string> Countries; // none: everywhere

    bool IsLive(platform::Time now) const { return StartDate < now && now < EndDate; }
    bool IsCountryAllowed() const;
};

/// The makers' invitations to their other games.
class XPromoManager {
public:
    void Init();

    /// The first one that this player may see now.
    const XPromo* GetXPromo() const;

private:
    std::vector<XPromo> promotions;
};

void RegisterPromotions(Features& features);

} // namespace client
