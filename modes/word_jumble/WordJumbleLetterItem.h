#pragma once

#include "platform/draw/Text.h"
#include "platform/motion/Tween.h"
#include "platform/scene/Description.h"
#include "ui/widgets/StateSwitch.h"

namespace client {

/// A tile for a letter to guess, or for a collected one.
class WordJumbleLetterItem : public platform::Component {
public:
    static void Describe(platform::Description& d);

    /// Empties the tile and resets its style.
    void Reset();
    const std::string& Letter() const { return letter; }
    /// Shows the letter, "?" for a missed one. An empty letter shows the hint, if any.
    void SetEnteredLetter(const std::string& value);
    void SetHintLetter(const std::string& value);
    /// Special letters are kept for the phrase.
    void SetSpecial(bool isSpecial) { typeSwitch->SetState(isSpecial ? "special" : "normal"); }
    /// Shows a used letter in the style of a hint.
    void SetUsed(bool isUsed);
    void SetSelected(bool on) { selected->SetActive(on); }
    void SetCorrect();
    /// Shakes the tile.
    platform::Task<void> PlayInvalidAnim();
    platform::Signal<> clicked;

private:
    void OnClicked() { clicked(); }

    platform::Ref<platform::Node> container, selected;
    platform::Ref<StateSwitch> stateSwitch, typeSwitch, statusSwitch;
    platform::Ref<platform::Text> enteredLetter, hintLetter;
    std::string letter, hint;
};

/// Tiles for a word or a phrase, as large as its longest line allows. A long phrase takes two lines.
class WordJumbleAnswer : public platform::Component {
public:
    static void Describe(platform::Description& d);
    /// Creates an empty tile for each letter, but not for spaces.
    void Setup(const std::string& phrase);
    const std::vector<platform::Ref<WordJumbleLetterItem>>& Tiles() const { return tiles; }

private:
    /// Splits the phrase at its spaces into one or two lines.
    static std::vector<std::string> BreakIntoLines(const std::string& phrase);

    platform::Ref<WordJumbleLetterItem> letterTileTemplate;
    std::vector<platform::Ref<WordJumbleLetterItem>> tiles;
    float largest = 190, gap = 10, space = 40; // a space between words is narrower than a letter
};

} // namespace client
