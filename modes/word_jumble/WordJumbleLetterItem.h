#pragma once

#include "platform/draw/Text.h"
#include "platform/motion/Tween.h"
#include "platform/scene/Description.h"
#include "ui/widgets/StateSwitch.h"

namespace client {

/// A tile of the word or phrase to guess, or a tile with a collected letter.
class WordJumbleLetterItem : public platform::Component {
public:
    static void Describe(platform::Description& d);

    /// Removes the letter and the hint, and resets the tile's style.
    void Reset();
    const std::string& Letter() const { return letter; }
    /// Shows an entered letter; an empty text removes it. "?" stands for a letter of a word that the player has missed.
    void SetEnteredLetter(const std::string& value);
    void SetHintLetter(const std::string& value);
    /// Sets whether the tile looks special, because the player collects its letter for the phrase of the week.
    void SetSpecial(bool isSpecial) { typeSwitch->SetState(isSpecial ? "special" : "normal"); }
    /// Sets whether the player has already entered this collected letter in the phrase. The tile of a used letter looks
    /// like a hint.
    void SetUsed(bool isUsed);
    void SetSelected(bool on) { selected->SetActive(on); }
    void SetCorrect();
    /// Shakes the tile, since the answer is wrong.
    platform::Task<void> PlayInvalidAnim();
    platform::Signal<> clicked;

private:
    void OnClicked() { clicked(); }

    platform::Ref<platform::Node> container, selected;
    /// States of `stateSwitch`: blank, hint, entered, missed. Of `typeSwitch`: normal, special. Of `statusSwitch`:
    /// default, correct, incorrect.
    platform::Ref<StateSwitch> stateSwitch, typeSwitch, statusSwitch;
    platform::Ref<platform::Text> enteredLetter, hintLetter;
    std::string letter, hint;
};

/// The tiles for a word or a phrase, in one or two lines. They are as large as the longest line allows.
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
    /// In layout units: maximum size of a tile, gap between tiles, additional gap between words.
    float maxTileSize = 190, gap = 10, space = 40;
};

} // namespace client
