#include "ui/widgets/Tooltip.h"

#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "platform/core/Log.h"
#include "platform/motion/Move.h"
#include "platform/scene/Description.h"
#include "state/LivePlayer.h"
#include "ui/Loc.h"

namespace client {

using platform::Ease;
using platform::Wait;
using namespace std::chrono_literals;

namespace {
constexpr auto fadeDuration = 250ms;
} // namespace

void Tooltip::Describe(platform::Description& d) {
    d.Optional<&Tooltip::TooltipCanvasGroup, &Tooltip::TooltipText, &Tooltip::FullyVisibleDurationSeconds,
               &Tooltip::ShowLocKey, &Tooltip::ShowFeatureLockedText>();
}

platform::Task<void> Tooltip::ShowAsync(std::string text) {
    if (TooltipText) TooltipText->SetText(std::move(text));
    if (std::exchange(isShowing, true)) co_return;
    node->SetActive(true);
    if (TooltipCanvasGroup) {
        TooltipCanvasGroup->opacity = 0;
        FadeTo(*TooltipCanvasGroup, 1, {fadeDuration, Ease::InSine});
        co_await Wait(fadeDuration);
    }
    co_await Wait(std::chrono::milliseconds(int(FullyVisibleDurationSeconds * 1000)));
    if (TooltipCanvasGroup) {
        FadeTo(*TooltipCanvasGroup, 0, {fadeDuration, Ease::OutSine});
        co_await Wait(fadeDuration);
    }
    node->SetActive(false);
    isShowing = false;
}

void Tooltip::Hide() { node->SetActive(false); }

void Tooltip::ShowLocKey(std::string locKey) { Show(Loc::alize(game::General, locKey)); }

void Tooltip::ShowFeatureLockedText(std::string name) {
    if (!GameState::Player || !ServiceLocator::FtueUnlockingFeaturesManager) return;
    if (GameState::Player->Templates().GetEntityTemplateByNameThisIsExpensive(name))
        Show(""); // this tooltip contains a picture instead of a text
    else
        logger.Error("Failed to lookup et {} for tooltip {} - won't display", name, node->Path());
}

} // namespace client
