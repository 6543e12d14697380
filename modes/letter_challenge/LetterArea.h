#pragma once

#include "platform/draw/Text.h"
#include "platform/input/PointerEvents.h"
#include "platform/scene/Canvas.h"
#include "platform/scene/Description.h"
#include "ui/keyboard/PhysicalKeyboardInput.h"

namespace client {

class LetterArea;

/// One letter that the player taps or drags.
class GameLetter : public platform::Component,
                   public platform::PointerClickHandler,
                   public platform::DragStartHandler,
                   public platform::DragHandler,
                   public platform::DragEndHandler {
public:
    static void Describe(platform::Description& d) { d.Bind<&GameLetter::LetterText>(); }
    void Setup(LetterArea& owner, std::string letter);
    const std::string& Letter() const { return letter; }

    void OnPointerClick(platform::PointerEvent& event) override;
    void OnDragStart(platform::PointerEvent& event) override;
    void OnDrag(platform::PointerEvent& event) override;
    void OnDragEnd(platform::PointerEvent& event) override;

private:
    platform::Ref<platform::Text> LetterText;
    platform::Ref<LetterArea> area;
    std::string letter;
};

/// A tray of letters, and a stage above it on which the player builds a word. A tap moves a letter between tray and
/// stage, a drag puts it anywhere, and a keyboard types it.
class LetterArea : public PhysicalKeyboardInput {
public:
    static void Describe(platform::Description& d);

    /// Puts all letters into the tray in random order.
    void Setup(std::string_view letters);
    std::string StagedWord() const;
    const std::vector<platform::Ref<GameLetter>>& Staged() const { return staged; }
    /// Appends a letter from the tray to the word. Returns false if the tray does not hold it.
    bool Stage(const std::string& letter);
    void Reclaim();
    void Shuffle();
    /// Locks or unlocks the letters. Those in the tray are dimmed while locked.
    void SetInteractable(bool on);
    platform::Signal<> changed;
    platform::Signal<> enterPressed; // Enter was pressed

    void OnKey(platform::Key key) override;
    void OnTyped(const std::string& text) override;

    // --- Called by GameLetter
    void OnGameLetterTapped(GameLetter& letter);
    void BeginDrag(GameLetter& letter);
    void Drag(GameLetter& letter, platform::Vec2 finger);
    void EndDrag(GameLetter& letter);

private:
    static constexpr int maxLetters = 7;
    platform::Vec2 TrayPosition(int place) const;
    platform::Vec2 StagePosition(int place) const;
    bool IsStaged(const GameLetter& letter) const;
    void Unstage(const GameLetter& letter);
    int TrayIndexOf(const GameLetter& letter) const;
    /// Gives the letter the nearest free place in the tray.
    void TakeNearestPlace(const GameLetter& letter);
    void ReturnToTray(GameLetter& letter);
    void ArrangeStage();

    platform::Ref<platform::Node> LetterTemplate, StageArea;
    std::vector<platform::Ref<GameLetter>> letters, staged;
    std::array<platform::Ref<GameLetter>, maxLetters> tray; // the letter that owns each place
    platform::Ref<GameLetter> dragged;
    bool isInteractable = false;
};

} // namespace client
