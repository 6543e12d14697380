#pragma once

#include "platform/draw/Text.h"
#include "platform/input/PointerEvents.h"
#include "platform/scene/Canvas.h"
#include "platform/scene/Description.h"
#include "ui/keyboard/RealKeys.h"

namespace client {

class LetterArea;

/// One letter that the player moves about.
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

/// Letters in a tray, and a stage above it on which the player makes a word of them: a tap sends a letter to its end or
/// home, a finger takes it anywhere in between. On a desk he types it.
class LetterArea : public RealKeys {
public:
    static void Describe(platform::Description& d);

    /// All in the tray, in any order.
    void Setup(std::string_view letters);
    std::string StagedWord() const;
    const std::vector<platform::Ref<GameLetter>>& Staged() const { return staged; }
    /// Puts one that still lies in the tray to the end of the word. False when there is none.
    bool Stage(const std::string& letter);
    void Reclaim();
    void Shuffle();
    /// While something else goes on, letters stay where they are, and those in the tray look so.
    void SetInteractable(bool on);
    platform::Signal<> changed;
    platform::Signal<> entered; // he wants to place the word

    void OnKey(platform::Key key) override;
    void OnTyped(const std::string& text) override;

    // --- What happens to a letter
    void OnGameLetterTapped(GameLetter& letter);
    void BeginDrag(GameLetter& letter);
    void Drag(GameLetter& letter, platform::Vec2 finger);
    void EndDrag(GameLetter& letter);

private:
    static constexpr int places = 7;
    platform::Vec2 TrayPlace(int place) const;
    platform::Vec2 StagePlace(int place) const;
    bool IsStaged(const GameLetter& letter) const;
    void Unstage(const GameLetter& letter);
    int HomeOf(const GameLetter& letter) const;
    /// The free place nearest to it becomes its home.
    void MoveHome(const GameLetter& letter);
    void ReturnToTray(GameLetter& letter);
    void ArrangeStage();

    platform::Ref<platform::Node> LetterTemplate, StageArea;
    std::vector<platform::Ref<GameLetter>> letters, staged;
    std::array<platform::Ref<GameLetter>, places> tray; // whose home each place is
    platform::Ref<GameLetter> dragged;
    bool isInteractable = false;
};

} // namespace client
