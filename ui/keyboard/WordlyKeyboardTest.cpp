#include "ui/keyboard/WordlyKeyboard.h"

#include "ui/widgets/GameWidgetTest.h"

namespace client {

using enum game::WordlyLetterState;

/// Builds a row of four keys, each 100 points wide: a key for a, a group key for e, é and è, a key for r, and a key
/// without a letter.
class WordlyKeyboardTest : public GameWidgetTest {
protected:
    WordlyKeyboardTest() {
        Features features;
        RegisterKeyboard(features);
        keyboard = Build<WordlyKeyboard>(R"(<WordlyKeyboard keyboardLetters="a[eeéè]r" at="bottom left" size="400x100">
            <Row>
              <WordlyKeyboardButton name="LetterKeys" repeat="4" w="100" with="Image" catch="" inWordColor="#00FF00" correctColor="#0000FF">
                <Node name="normalState"/><Node name="correctState"/><Node name="inWordState"/><Node name="notUsedState"/>
                <Text name="LetterText" catch="false"/>
                <Image name="SubLettersIndicator" catch="false"/>
              </WordlyKeyboardButton>
            </Row>
            <WordlyKeyboardHover name="hover" off="" at="centre" size="100x100" pivot=".5,0" grid="" cell="100x100">
              <LetterLook name="mainKey">
                <Node name="normalState"/><Node name="correctState"/><Node name="inWordState"/><Node name="notUsedState"/>
                <Text name="LetterText" catch="false"/>
              </LetterLook>
            </WordlyKeyboardHover>
          </WordlyKeyboard>)");
        keyboard->Init({.onLetter = [this](const std::string& letter) { typed += letter; },
                        .onDelete = [this] { typed += "<"; },
                        .onEnter = [this] { typed += "!"; }});
        engine.Step();
    }
    std::string TakeTyped() { return std::exchange(typed, ""); }

    platform::Ref<WordlyKeyboard> keyboard;
    std::string typed;
};

TEST_F(WordlyKeyboardTest, SelectsGroupLetterBySliding) {
    EXPECT_EQ(keyboard->AllLetters(), (std::vector<std::string>{"a", "e", "é", "è", "r"}));
    Tap({150, 50});
    EXPECT_EQ(TakeTyped(), "é") << "a tap chooses the middle letter of the group";
    Press({150, 50});
    MoveTo({60, 50}, 5);
    Release();
    EXPECT_EQ(TakeTyped(), "e");
    Press({150, 50});
    MoveTo({250, 60}, 5);
    Release();
    EXPECT_EQ(TakeTyped(), "è") << "the open group takes precedence over the key below it";
    Press({150, 50});
    MoveTo({390, 50}, 5);
    MoveTo({250, 50}, 5);
    Release();
    EXPECT_EQ(TakeTyped(), "r") << "outside the group, the finger selects normal keys";
    Tap({390, 50}); // a key without a letter
    Tap({50, 50});
    EXPECT_EQ(TakeTyped(), "a");
    Press({50, 50});
    keyboard->node->SetActive(false); // the board closes and opens again
    Release();
    keyboard->node->SetActive(true);
    Tap({250, 50});
    EXPECT_EQ(TakeTyped(), "r");
    for (const char* expected : {"r<!", ""}) { // typed on a physical keyboard
        platform::Input::Get().Type("r");
        for (const auto key : {platform::Key::Backspace, platform::Key::Enter}) platform::Input::Get().PressKey(key);
        engine.Step();
        EXPECT_EQ(TakeTyped(), expected);
        keyboard->SetInputDisabled(true); // in the next round, the keyboard must ignore all keys
    }
}

TEST_F(WordlyKeyboardTest, GroupIndicatorShowsBestLetterState) {
    const auto indicatorColour = [&] {
        for (const auto* indicator : keyboard->node->GetAllBelow<platform::Image>())
            if (indicator->node->Name() == "SubLettersIndicator" && indicator->node->IsActive())
                return indicator->GetColour();
        return platform::black;
    };
    for (const auto& [state, shown] :
         {std::pair(Correct, "correctState"), {InWord, "inWordState"}, {NotUsed, "notUsedState"}}) {
        keyboard->UpdateLetterStates({{"a", state}});
        EXPECT_TRUE(keyboard->node->Find(shown)->IsActive()) << shown;
    }
    keyboard->UpdateLetterStates({{"é", InWord}, {"è", NotUsed}});
    EXPECT_EQ(indicatorColour(), *platform::Colour::Parse("#00FF00"));
    keyboard->UpdateLetterStates({{"è", Correct}});
    EXPECT_EQ(indicatorColour(), *platform::Colour::Parse("#0000FF"));
    keyboard->ResetLetterStates();
    EXPECT_EQ(indicatorColour(), platform::white);
}

} // namespace client
