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

/// A tray of letters, and above it a stage where the player builds a word. Tapping a letter moves it between tray and
/// stage. Letters can also be dragged, or typed on a keyboard.
class LetterArea : public PhysicalKeyboardInput {
public:
    static void Describe(platform::Description& d);

    /// Replaces all letters. The new ones start in the tray, in random order.
    void Setup(std::string_view letters);
    std::string StagedWord() const;
    const std::vector<platform::Ref<GameLetter>>& Staged() const { return staged; }
    /// Moves a letter from the tray to the end of the word. Returns false if the tray does not contain this letter.
    bool Stage(const std::string& letter);
    void ReturnAllToTray();
    void Shuffle();
    /// Enables or disables input. While disabled, the letters in the tray are dimmed.
    void SetInteractable(bool on);
    platform::Signal<> changed;
    platform::Signal<> enterPressed;

    void OnKey(platform::Key key) override;
    void OnTyped(const std::string& text) override;

    // --- Called by GameLetter
    void OnGameLetterTapped(GameLetter& letter);
    void BeginDrag(GameLetter& letter);
    void Drag(GameLetter& letter, platform::Vec2 finger);
    void EndDrag(GameLetter& letter);

private:
    static constexpr int maxLetters = 7;
    platform::Vec2 TrayPosition(int index) const;
    platform::Vec2 StagePosition(int index) const;
    bool IsStaged(const GameLetter& letter) const;
    void Unstage(const GameLetter& letter);
    int TrayIndexOf(const GameLetter& letter) const;
    /// Assigns the letter to the free place in the tray that is nearest to its position.
    void TakeNearestPlace(const GameLetter& letter);
    void ReturnToTray(GameLetter& letter);
    void ArrangeStage();

    platform::Ref<platform::Node> LetterTemplate, StageArea;
    std::vector<platform::Ref<GameLetter>> letters, staged;
    /// The letter that belongs to each place in the tray, even while the player uses that letter in the word.
    std::array<platform::Ref<GameLetter>, maxLetters> tray;
    platform::Ref<GameLetter> dragged;
    bool isInteractable = false;
};

} // namespace client
