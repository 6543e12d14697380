#include "modes/letter_challenge/LetterArea.h"

#include "app/SoundManager.h"
#include "app/util/Culture.h"
#include "app/util/Lists.h"
#include "levels/RudeWords.h"
#include "platform/motion/Move.h"
#include "platform/scene/Engine.h"

namespace client {

using platform::Ease;
using platform::Ref;
using platform::Seconds;
using platform::Vec2;

namespace {

constexpr float stagedScale = .85f, liftedScale = 1.3f, gap = 12;
constexpr Seconds shortDuration{.1};

void AnimateLetter(GameLetter& letter, Vec2 to, float scale, Seconds time) {
    platform::StopTweens(*letter.node);
    platform::MoveTo(*letter.node, to, {time, Ease::OutSine});
    platform::ScaleTo(*letter.node, scale, {time, Ease::OutSine});
}

} // namespace

// --- A letter

void GameLetter::Setup(LetterArea& owner, std::string value) {
    area = owner;
    letter = std::move(value);
    node->SetName("letter_" + letter);
    LetterText->SetText(ToUpper(letter));
}

void GameLetter::OnPointerClick(platform::PointerEvent&) { area->OnGameLetterTapped(*this); }
void GameLetter::OnDragStart(platform::PointerEvent& event) {
    area->BeginDrag(*this);
    OnDrag(event);
}
void GameLetter::OnDrag(platform::PointerEvent& event) {
    if (const auto finger = platform::Engine::Get().ScreenToLocal(event.position, *area->node))
        area->Drag(*this, *finger);
}
void GameLetter::OnDragEnd(platform::PointerEvent& event) {
    OnDrag(event);
    area->EndDrag(*this);
}

// --- The area

void LetterArea::Describe(platform::Description& d) { d.Bind<&LetterArea::LetterTemplate, &LetterArea::StageArea>(); }

void LetterArea::Setup(std::string_view value) {
    for (const auto& letter : letters) platform::Destroy(letter->node);
    letters.clear();
    staged.clear();
    dragged = nullptr;
    tray = {};
    std::string shuffled(value.substr(0, maxLetters));
    do client::Shuffle(shuffled);
    while (game::ContainsRudeWord(shuffled));
    for (int i = 0; i < int(shuffled.size()); ++i) {
        auto& copy = platform::Copy(*LetterTemplate, node.Get());
        copy.SetActive(true);
        copy.SetAnchoredPosition(TrayPosition(i));
        auto& letter = *copy.Get<GameLetter>();
        letter.Setup(*this, std::string(1, shuffled[i]));
        letters.emplace_back(letter);
        tray[i] = letter;
    }
    changed();
}

void LetterArea::SetInteractable(bool on) {
    isInteractable = on;
    for (const auto& letter : letters)
        if (on || !IsStaged(*letter))
            platform::FadeTo(*letter->node->Get<platform::OpacityGroup>(), on ? 1 : .5f, {Seconds(.15)});
}

Vec2 LetterArea::TrayPosition(int index) const {
    const float step = LetterTemplate->Size().x + gap;
    return {(float(index) - float(maxLetters - 1) / 2) * step, -node->Size().y / 2 + LetterTemplate->Size().y / 2};
}

Vec2 LetterArea::StagePosition(int index) const {
    const float step = (LetterTemplate->Size().x + gap) * stagedScale;
    return {(float(index) - float(staged.size() - 1) / 2) * step, StageArea->AnchoredPosition().y};
}

std::string LetterArea::StagedWord() const {
    std::string word;
    for (const auto& letter : staged) word += letter->Letter();
    return word;
}

bool LetterArea::IsStaged(const GameLetter& letter) const {
    return std::ranges::any_of(staged, [&](const auto& candidate) { return candidate.Get() == &letter; });
}
void LetterArea::Unstage(const GameLetter& letter) {
    std::erase_if(staged, [&](const auto& candidate) { return candidate.Get() == &letter; });
}

void LetterArea::ArrangeStage() {
    for (int i = 0; i < int(staged.size()); ++i)
        if (staged[i] != dragged) AnimateLetter(*staged[i], StagePosition(i), stagedScale, shortDuration);
}

void LetterArea::TakeNearestPlace(const GameLetter& letter) {
    // A place in the tray counts as free if its letter is on the stage, where the player forms a word.
    const auto isFree = [&](int index) {
        return !tray[index] || tray[index].Get() == &letter || IsStaged(*tray[index]);
    };
    const Vec2 position = letter.node->AnchoredPosition();
    int nearest = TrayIndexOf(letter);
    for (int i = 0; i < maxLetters; ++i)
        if (isFree(i) &&
            (TrayPosition(i) - position).LengthSquared() < (TrayPosition(nearest) - position).LengthSquared())
            nearest = i;
    std::swap(tray[TrayIndexOf(letter)], tray[nearest]);
}

int LetterArea::TrayIndexOf(const GameLetter& letter) const {
    return int(std::ranges::find_if(tray, [&](const auto& candidate) { return candidate.Get() == &letter; }) -
               tray.begin());
}

void LetterArea::ReturnToTray(GameLetter& letter) {
    const Vec2 trayPosition = TrayPosition(TrayIndexOf(letter));
    const float distance = std::sqrt((trayPosition - letter.node->AnchoredPosition()).LengthSquared());
    AnimateLetter(letter, trayPosition, 1, Seconds(distance / 200 * .05));
    PlayClip("Drag");
}

void LetterArea::OnGameLetterTapped(GameLetter& letter) {
    if (!isInteractable || dragged) return;
    if (IsStaged(letter)) {
        Unstage(letter);
        ReturnToTray(letter);
    } else {
        staged.emplace_back(letter);
        PlayClip("Drop");
    }
    ArrangeStage();
    changed();
}

void LetterArea::OnKey(platform::Key key) {
    if (!isInteractable || dragged || IsCovered()) return;
    if (key == platform::Key::Enter) enterPressed();
    if (key == platform::Key::Backspace && !staged.empty()) OnGameLetterTapped(*staged.back());
}

void LetterArea::OnTyped(const std::string& text) {
    if (!isInteractable || dragged || IsCovered()) return;
    for (const char letter : text) Stage(std::string(1, char(std::tolower((unsigned char)letter))));
}

bool LetterArea::Stage(const std::string& text) {
    for (const auto& letter : letters)
        if (letter->Letter() == text && !IsStaged(*letter)) {
            staged.push_back(letter);
            ArrangeStage();
            changed();
            return true;
        }
    return false;
}

void LetterArea::ReturnAllToTray() {
    for (const auto& letter : std::exchange(staged, {})) ReturnToTray(*letter);
    changed();
}

void LetterArea::Shuffle() {
    PlayClip("Shuffle");
    // Moves each letter to the next place in a random cycle, so that none stays where it was.
    std::vector<int> order;
    for (int i = 0; i < maxLetters; ++i)
        if (tray[i]) order.push_back(i);
    const auto previousTray = tray;
    std::string trayLetters;
    do {
        client::Shuffle(order);
        for (size_t i = 0; i < order.size(); ++i) tray[order[(i + 1) % order.size()]] = previousTray[order[i]];
        trayLetters.clear();
        for (const auto& letter : tray) trayLetters += letter ? letter->Letter() : " ";
    } while (game::ContainsRudeWord(trayLetters));
    for (const int index : order) AnimateLetter(*tray[index], TrayPosition(index), 1, Seconds(.15));
}

void LetterArea::BeginDrag(GameLetter& letter) {
    if (!isInteractable || dragged) return;
    dragged = letter;
    letter.node->SetAsLastSibling();
    platform::StopTweens(*letter.node);
    platform::ScaleTo(*letter.node, liftedScale, {shortDuration, Ease::OutSine});
    PlayClip("Drag");
}

void LetterArea::Drag(GameLetter& letter, Vec2 finger) {
    if (dragged.Get() != &letter) return;
    const Vec2 halfSize = node->Size() / 2;
    letter.node->SetAnchoredPosition(
        {std::clamp(finger.x, -halfSize.x, halfSize.x), std::clamp(finger.y, -halfSize.y, halfSize.y)});
    const std::string previousWord = StagedWord();
    Unstage(letter);
    if (std::abs(finger.y - StageArea->AnchoredPosition().y) < StageArea->Size().y / 2) {
        // Inserts the dragged letter before the first staged letter to its right.
        const auto nextLetter = std::ranges::find_if(
            staged, [&](const auto& other) { return other->node->AnchoredPosition().x > finger.x; });
        staged.insert(nextLetter, Ref<GameLetter>(letter));
    }
    ArrangeStage();
    if (StagedWord() != previousWord) changed();
}

void LetterArea::EndDrag(GameLetter& letter) {
    if (dragged.Get() != &letter) return;
    dragged = nullptr;
    const bool isAbove = letter.node->AnchoredPosition().y > StageArea->AnchoredPosition().y;
    if (!IsStaged(letter) && isAbove) staged.emplace_back(letter);
    if (IsStaged(letter)) {
        PlayClip("Drop");
    } else {
        TakeNearestPlace(letter);
        ReturnToTray(letter);
    }
    ArrangeStage();
    changed();
}

} // namespace client
