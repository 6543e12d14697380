#pragma once

#include "platform/draw/Image.h"
#include "platform/draw/Text.h"
#include "platform/scene/Description.h"
#include "ui/widgets/StateSwitch.h"

namespace client {

/// Which reward a row was drawn for, in layouts `grantHint="ResourceGrant:e_resource_gems"`. Either part may be
/// missing.
struct GrantHint {
    static std::optional<GrantHint> Parse(std::string_view text);
    bool Matches(const game::Grant& grant) const;

    game::GrantType type = game::UnknownGrant; // any
    std::string subject;                       // the name of a record, or what the reward calls its subject
};

struct RewardRowOptions {
    bool includeAdFree = true; // else time without ads is left out
    bool preferHeroIcon = false;
    /// A word on single rewards, such as "Double!".
    std::function<std::string(const game::Grant&)> notice = {};
};

/// A row that shows one reward: its icon, how much of what, how long it lasts, what it was before.
class ShopBundleSingleItem : public platform::Component {
public:
    static void Describe(platform::Description& d);

    using Options = RewardRowOptions;
    /// Whether the row can show it.
    bool Load(const game::Grant& grant, const Options& options = {});
    void SetCrossedOutAmount(int amount);

    /// A row for each reward that can be shown; the others are hidden. Rows that were drawn for one of the rewards come
    /// first, with that.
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
    std::string ExpireTimeLocKey; // of General; empty: by the time that is left
    int ExpireTimeDivisor = 0;    // seconds of its unit; 0: a minute
    GrantHint grantHint;
};

/// Cards of rewards, in as few lines of a Grid as there is room for. Those of a single short line are larger.
class RewardCardGrid : public platform::Component {
public:
    static void Describe(platform::Description& d);
    void MakeRoomFor(int count);

private:
    platform::Vec2 few; // their size then
    std::optional<platform::Vec2> usual;
};

} // namespace client
