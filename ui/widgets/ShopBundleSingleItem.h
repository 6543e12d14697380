#pragma once

#include "platform/draw/Image.h"
#include "platform/draw/Text.h"
#include "platform/scene/Description.h"
#include "ui/widgets/StateSwitch.h"

namespace client {

/// The reward that a row in a layout is designed for, such as "ResourceGrant:e_resource_gems".
struct GrantHint {
    static std::optional<GrantHint> Parse(std::string_view text);
    bool Matches(const game::Grant& grant) const;

    game::GrantType type = game::UnknownGrant; // UnknownGrant matches every type
    std::string subject;                       // the grant's `grant_subject`, or the name of its content record
};

struct RewardRowOptions {
    bool includeAdFree = true; // whether to show rewards of time without ads
    bool preferHeroIcon = false;
    /// Returns a note to show on the reward, such as "Double!". Empty if there is none.
    std::function<std::string(const game::Grant&)> notice = {};
};

/// A row that shows one reward: its icon, amount and duration. It can also show the previous amount, crossed out.
class ShopBundleSingleItem : public platform::Component {
public:
    static void Describe(platform::Description& d);

    using Options = RewardRowOptions;
    /// Shows the grant. Returns false if the row cannot show it.
    bool Load(const game::Grant& grant, const Options& options = {});
    void SetCrossedOutAmount(int amount);

    /// Shows the rewards in `rows`, one in each row, and hides the rows that are left over.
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
    /// Key of the text that shows how long the reward lasts. If it is empty, the text depends on the length of that
    /// time.
    std::string ExpireTimeLocKey;
    int ExpireTimeDivisor = 0; // unit of the duration in seconds, such as 3600 for hours; 0 stands for minutes
    GrantHint grantHint;
};

/// Arranges reward cards in a grid with up to four cards per line. If no line has four cards, the cards are larger.
class RewardCardGrid : public platform::Component {
public:
    static void Describe(platform::Description& d);
    void ArrangeCards(int count);

private:
    platform::Vec2 largeCardSize; // width if no line has four cards; height if there are fewer than four cards
    std::optional<platform::Vec2> originalSize;
};

} // namespace client
