#pragma once

#include "platform/draw/Text.h"
#include "platform/motion/Tween.h"
#include "platform/scene/Description.h"
#include "ui/widgets/StateSwitch.h"

namespace client {

/// A letter to be found, or one that the week has given.
class WordJumbleLetterItem : public platform::Component {
public:
    static void Describe(platform::Description& d);

    /// An empty, ordinary one.
    void Reset();
    const std::string& Letter() const { return letter; }
    /// "?" for one that was missed. Without a letter the hint shows, if there is one.
    void SetEnteredLetter(const std::string& value);
    void SetHintLetter(const std::string& value);
    /// Special letters are kept for the phrase.
    void SetSpecial(bool isSpecial) { typeSwitch->SetState(isSpecial ? "special" : "normal"); }
    /// Leaves its place to be seen, until it is set again.
    void SetUsed(bool isUsed);
    void SetSelected(bool on) { selected->SetActive(on); }
    void SetCorrect();
    /// Shakes its head.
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
    /// Empty tiles, one for each letter but the spaces.
    void Setup(const std::string& phrase);
    const std::vector<platform::Ref<WordJumbleLetterItem>>& Tiles() const { return tiles; }

private:
    /// Its lines, each with its spaces.
    static std::vector<std::string> BreakIntoLines(const std::string& phrase);

    platform::Ref<WordJumbleLetterItem> letterTileTemplate;
    std::vector<platform::Ref<WordJumbleLetterItem>> tiles;
    float largest = 190, gap = 10, space = 40; // a space between words is narrower than a letter
};

} // namespace client
