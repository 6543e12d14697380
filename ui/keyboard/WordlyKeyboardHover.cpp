#include "ui/keyboard/WordlyKeyboardHover.h"

#include "platform/scene/Arrangers.h"
#include "platform/scene/Engine.h"

namespace client {

using platform::Vec2;

namespace {
constexpr int maxInRow = 4;
constexpr float maxDistance = 1.2f; // maximum distance of a letter from the point above the finger, in letter widths
} // namespace

void WordlyKeyboardHover::Describe(platform::Description& d) { d.Bind<&WordlyKeyboardHover::mainKey>(); }

void WordlyKeyboardHover::ShowAbove(const platform::Node& key, const std::vector<std::string>& letters,
                                    const WordlyLetterStatesByLetter& states) {
    if (hoverKeys.empty()) hoverKeys.push_back(mainKey);
    while (hoverKeys.size() < letters.size())
        hoverKeys.emplace_back(*platform::Copy(*mainKey->node, node.Get()).Get<LetterLook>());
    letterCount = int(letters.size());
    for (int i = 0; i < int(hoverKeys.size()); ++i) {
        hoverKeys[i]->node->SetActive(i < letterCount);
        if (i >= letterCount) continue;
        const auto state = states.find(letters[i]);
        hoverKeys[i]->SetLetter(letters[i]);
        hoverKeys[i]->SetLetterState(state == states.end() ? game::WordlyLetterState::Default : state->second);
        hoverKeys[i]->node->SetScale(1);
    }

    const int rows = letterCount > maxInRow ? 2 : 1, columns = (letterCount + rows - 1) / rows;
    auto& grid = *node->Get<platform::Grid>();
    grid.columns = columns;
    node->SetSize(grid.cellSize * Vec2(float(columns), float(rows)));
    node->SetActive(true);
    PlaceOnKey(key);
    node->LayoutNow();
}

void WordlyKeyboardHover::PlaceOnKey(const platform::Node& key) {
    const platform::Rect area = node->Parent()->LocalRect(), keyRect = node->Parent()->BoundsOf(key);
    const float halfWidth = node->Size().x / 2, middle = keyRect.x + keyRect.width / 2;
    const float minX = area.x + halfWidth, maxX = area.Right() - halfWidth;
    node->SetLocalPosition(Vec2(minX < maxX ? std::clamp(middle, minX, maxX) : middle, keyRect.Top()));
}

std::string WordlyKeyboardHover::HighlightMultiLetter(Vec2 screenPoint) {
    const auto finger = platform::Engine::Get().ScreenToLocal(screenPoint, *node);
    if (!finger) return "";
    // Selects the letter that is nearest to a point above the finger, so that the finger does not hide the letters.
    const float keyWidth = mainKey->node->Size().x;
    const Vec2 target = *finger + Vec2(0, keyWidth);
    const auto distance = [&](const LetterLook& key) {
        return std::sqrt((Vec2(key.node->LocalPosition()) - target).LengthSquared());
    };
    const std::span shown(hoverKeys.data(), size_t(letterCount));
    const auto nearest = std::ranges::min_element(shown, {}, [&](const auto& key) { return distance(*key); });
    const bool isInRange = nearest != shown.end() && distance(**nearest) < keyWidth * maxDistance;
    for (const auto& key : shown) key->node->SetScale(isInRange && key == *nearest ? 1 : .8f);
    return isInRange ? (*nearest)->Letter() : "";
}

} // namespace client
