#pragma once

#include "match/powerups/PowerUpOwner.h"
#include "platform/core/Time.h"
#include "platform/draw/Text.h"
#include "platform/scene/Description.h"
#include "ui/widgets/GameButton.h"

namespace client {

/// What the button of a power-up says.
struct PowerUpFace {
    enum Look { Held, ForAWhile, Coins, Discount, Video, Active } Shows = Held;
    bool IsUsable = true, IsQuantityShown = true;
    int Quantity = 0;
    int Price = 0, FullPrice = 0;     // in coins
    int Percentage = 0;               // of the discount
    platform::Time ChangesAt, EndsAt; // of what ends by itself, first and last; the earliest time for nothing
};
PowerUpFace GetPowerUpFace(const PowerUpOwner& owner, int etid);

/// One power-up on the bar.
class PowerUpSlot : public platform::Component {
public:
    static void Describe(platform::Description& d);

    /// Where there is little room it has a short name, the number stands beside its picture, and the price in place of
    /// the name.
    void Show(int etid, const PowerUpFace& face, bool isCompact);
    /// Beside a puzzle its name has two lines.
    void SetInColumn(bool isInColumn);
    /// Whether it says below its name what it costs or how many he has. Then all beside it leave room for that, so that
    /// they line up.
    bool HasNote() const {
        return (face.Shows != PowerUpFace::Held && face.Shows != PowerUpFace::ForAWhile) || badgeContainer->IsActive();
    }
    void LeaveRoomForNote(bool isLeft) { noteRoom->SetActive(isLeft); }
    int Etid() const { return etid; }
    const PowerUpFace& Face() const { return face; }
    void ShowTimeLeft(platform::Time now);
    platform::Signal<PowerUpSlot&> clicked;

private:
    void OnClicked() { clicked(*this); }

    platform::Ref<GameButton> button;
    platform::Ref<platform::Node> icon, pictureRow, disabledState;
    platform::Ref<platform::Node> noteRoom; // below the name, for one of these or none
    platform::Ref<platform::Node> timeLimitedState, coinState, discountState, rvState, activeState;
    platform::Ref<platform::Node> badgeContainer, discountBadge;
    std::vector<platform::Ref<platform::Text>> badgeAmtTexts;
    platform::Ref<platform::Text> nameText, linesText, timerText, coinCostText, discountText, discountOrigCostText,
        discountCostText, besideText;
    int etid = 0;
    PowerUpFace face;
};

} // namespace client
