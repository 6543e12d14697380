#pragma once

#include "platform/draw/Image.h"
#include "platform/draw/Text.h"
#include "platform/scene/Description.h"
#include "ui/widgets/StateSwitch.h"

namespace client {

/// The reward that a row in a layout is designed for: `grantHint="ResourceGrant:e_resource_gems"`. Either part may be
/// missing.
struct GrantHint {
    static std::optional<GrantHint> Parse(std::string_view text);
    bool Matches(const game::Grant& grant) const;

    game::GrantType type = game::UnknownGrant; // any type
    std::string subject;                       // name of a record, or the grant's subject
};

struct RewardRowOptions {
    bool includeAdFree = true; // whether to show time without ads
    bool preferHeroIcon = false;
    /// Returns a note for a reward, such as "Double!"; empty for none.
    std::function<std::string(const game::Grant&)> notice = {};
};

/// A row that shows one reward: its icon, amount and duration, and the previous amount crossed out.
class ShopBundleSingleItem : public platform::Component {
public:
    static void Describe(platform::Description& d);

    using Options = RewardRowOptions;
    /// Shows the grant. Returns false if the row cannot show it.
    bool Load(const game::Grant& grant, const Options& options = {});
    void SetCrossedOutAmount(int amount);

    /// Fills a row for each reward that can be shown, and hides the other rows. Rows whose GrantHint matches a reward
    /// come first, with that reward.
    template <class Rows, class Grants>
    static void PopulateShopBundleItemsFromGrants(const Rows& rows, const Grants& grants, const Options& options = {}) {
        Populate({rows.begin(), rows.end()}, {grants.begin(), grants.end()}, options);
    }

private:
    using Row = platform::Ref<ShopBundleSingleItem>;
    static void Populate(std::vector<Row> rows, std::vector<game::Grant> grants, const Options& options);
    static void ReorderItemsAndGrants(std::vector<Row>& rows, std::vector<game::Grant>& grants);
    std::string ExpiryText(const game::Grant& grant) const;

    platform::Ref<platform::Text> Quantity, Name, ExpireTimeText, ExpireQuantity, SpecialNoticeText;
    platform::Ref<platform::Image> Image;
    platform::Ref<platform::Node> ExpireTimeContainer, SpecialNoticeContainer;
    std::vector<platform::Ref<platform::Text>> CrossedOutAmounts;
    platform::Ref<StateSwitch> stateSwitch;
    std::string ExpireTimeLocKey; // key of the General sheet; empty to choose by the duration
    int ExpireTimeDivisor = 0;    // seconds per unit; 0 for a minute
    GrantHint grantHint;
};

/// Arranges reward cards in a Grid, four per line. Lines with fewer cards have larger ones.
class RewardCardGrid : public platform::Component {
public:
    static void Describe(platform::Description& d);
    void ArrangeCards(int count);

private:
    platform::Vec2 largeCardSize; // size of the larger cards
    std::optional<platform::Vec2> originalSize;
};

} // namespace client
