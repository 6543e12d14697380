#pragma once

#include "match/powerups/PowerUpOwner.h"
#include "platform/core/Time.h"
#include "platform/draw/Text.h"
#include "platform/scene/Description.h"
#include "ui/widgets/GameButton.h"

namespace client {

/// What the button of a power-up shows.
struct PowerUpFace {
    enum Look { Held, TimeLimited, Coins, Discount, Video, Active } Shows = Held;
    bool IsUsable = true, IsQuantityShown = true;
    int Quantity = 0;
    int Price = 0, FullPrice = 0; // in coins
    int Percentage = 0;           // discount in percent
    /// End of the first (`ChangesAt`) and of the last (`EndsAt`) of the button's time limits; EarliestTime if there are
    /// none.
    platform::Time ChangesAt, EndsAt;
};
PowerUpFace GetPowerUpFace(const PowerUpOwner& owner, int etid);

/// The button of one power-up on the bar.
class PowerUpSlot : public platform::Component {
public:
    static void Describe(platform::Description& d);

    /// Shows a power-up. `isCompact` saves space: the name is short, the quantity stands beside the icon, and a price
    /// replaces the icon.
    void Show(int etid, const PowerUpFace& face, bool isCompact);
    /// Sets whether the slot is in a column beside the puzzle, where names have two lines.
    void SetInColumn(bool isInColumn);
    /// Whether the slot shows anything below the name, such as a price or a quantity. If any slot does, all slots leave
    /// room for it, so that they line up.
    bool HasPriceOrQuantity() const {
        return (face.Shows != PowerUpFace::Held && face.Shows != PowerUpFace::TimeLimited) ||
               badgeContainer->IsActive();
    }
    void ReservePriceSpace(bool isReserved) { priceSpace->SetActive(isReserved); }
    int Etid() const { return etid; }
    const PowerUpFace& Face() const { return face; }
    void ShowTimeLeft(platform::Time now);
    platform::Signal<PowerUpSlot&> clicked;

private:
    void OnClicked() { clicked(*this); }

    platform::Ref<GameButton> button;
    platform::Ref<platform::Node> icon, pictureRow, disabledState;
    platform::Ref<platform::Node> priceSpace; // empty space below the name, reserved for a price or a quantity
    platform::Ref<platform::Node> timeLimitedState, coinState, discountState, rvState, activeState;
    platform::Ref<platform::Node> badgeContainer, discountBadge;
    std::vector<platform::Ref<platform::Text>> badgeAmtTexts;
    platform::Ref<platform::Text> nameText, wrappedNameText, timerText, coinCostText, discountText,
        discountOrigCostText, discountCostText, compactQuantityText;
    int etid = 0;
    PowerUpFace face;
};

} // namespace client
