#include "platform/core/Log.h"
#include "platform/scene/Assets.h"
#include "platform/scene/Description.h"
#include "platform/scene/Engine.h"

#include <gmock/gmock.h>

namespace platform {

namespace {

struct Label : Component {
    std::string text;
    Colour colour;
    static void Describe(Description& d) { d.Optional<&Label::text, &Label::colour>(); }
};

struct Knob : Component {
    Signal<> pressed;
    Signal<const std::string&> typed;
    Ref<Label> label;
    static void Describe(Description& d) {
        d.Event<&Knob::pressed>("tap");
        d.Event<&Knob::typed>("submit");
        d.Optional<&Knob::label>();
    }
};

enum class Mood { Calm, Merry };

struct City {
    std::string Name;
    Ref<Node> container;
    Ref<Label> title;
    static void Describe(Description& d) {
        d.Bind<&City::title>();
        d.Optional<&City::Name, &City::container>();
    }
};

struct StateSet {
    std::string Name;
    std::vector<Ref<Node>> Objects;
    static void Describe(Description& d) { d.Optional<&StateSet::Name, &StateSet::Objects>(); }
};

struct Switch : Component {
    std::vector<StateSet> Objects;
    static void Describe(Description& d) { d.Optional<&Switch::Objects>(); }
};

struct Panel : Component {
    Ref<Label> HeaderText;
    std::vector<Ref<Knob>> knobs;
    std::vector<City> cities;
    Ref<Node> target;
    std::vector<int> steps;
    Mood mood = Mood::Calm;
    float speed = 1;
    std::string calls; // not named in Describe, so that copies start with an empty text

    void OnOkClicked() { calls += "ok "; }
    void ShowKey(std::string key) { calls += key + " "; }
    Task<void> OnLater() {
        co_await NextFrame();
        calls += "later ";
    }
    static void Describe(Description& d) {
        d.Bind<&Panel::HeaderText, &Panel::OnOkClicked>();
        d.Optional<&Panel::knobs, &Panel::cities, &Panel::target, &Panel::steps, &Panel::mood, &Panel::speed,
                   &Panel::ShowKey, &Panel::OnLater>();
    }
};

} // namespace

class LayoutTest : public testing::Test {
protected:
    LayoutTest() : folder(std::filesystem::temp_directory_path() / fmt::format("layouts-{}", getpid())) {
        RegisterComponent<Label>();
        RegisterComponent<Label>("Text");
        RegisterComponent<Knob>();
        RegisterComponent<Knob>("Button");
        RegisterComponent<Panel>();
        RegisterComponent<Switch>();
        Assets::Get().SetFolder(folder);
    }
    ~LayoutTest() override { std::filesystem::remove_all(folder); }

    void Write(const std::string& path, const std::string& text) {
        const auto file = folder / (path + ".xml");
        std::filesystem::create_directories(file.parent_path());
        std::ofstream(file) << text;
    }
    Panel& Open(const std::string& text) {
        Write("Panel", text);
        return *Assets::Get().Create("Panel")->Get<Panel>();
    }
    std::vector<std::string> Problems() {
        std::vector<std::string> lines;
        for (const auto& problem : Assets::Get().CheckAll()) lines.push_back(problem.ToString());
        return lines;
    }

    Engine engine;
    std::filesystem::path folder;
    LogRecorder log;
};

TEST_F(LayoutTest, FillsFieldsFromTheFile) {
    Panel& panel = Open(R"xml(<Panel speed="2.5" mood="merry" steps="36, 72,108" target="card/deep">
        <Label name="HeaderText" text="Hello" colour="#FF0000"/>
        <Node node="card"><Node node="deep"/></Node>
        <Knob name="knobs" repeat="3" tap="OnOkClicked"/>
    </Panel>)xml");
    EXPECT_EQ(log.Count(""), 0) << log.Lines().front();
    EXPECT_EQ(panel.HeaderText->text, "Hello");
    EXPECT_EQ(panel.HeaderText->colour, (Colour{1, 0, 0, 1}));
    EXPECT_EQ(panel.speed, 2.5f);
    EXPECT_EQ(panel.mood, Mood::Merry);
    EXPECT_EQ(panel.steps, (std::vector{36, 72, 108}));
    EXPECT_EQ(panel.target->Path(), "Panel/card/deep");
    EXPECT_EQ(panel.knobs.size(), 3u);
}

TEST_F(LayoutTest, FittedNodesGrowFromTheirAnchoredEdge) {
    const struct {
        const char* at;
        float low, high;
    } cases[] = {{"top", 200, 500}, {"bottom", -500, -200}, {"centre", -150, 150}};
    for (const auto& c : cases) {
        Write(c.at, fmt::format(R"(<Node size="1000x1000">
            <Node node="card" at="{}" w="400" fit="height" column=""><Node h="100"/><Node h="200"/></Node>
        </Node>)",
                                c.at));
        Node& page = *Assets::Get().Create(c.at);
        page.LayoutNow();
        const Rect card = page.BoundsOf(*page.Find("card"));
        EXPECT_NEAR(card.y, c.low, .01f) << c.at;
        EXPECT_NEAR(card.Top(), c.high, .01f) << c.at;
    }
}

TEST_F(LayoutTest, FittedNodesMayBeLimitedByTheirParent) {
    Write("page", R"(<Node size="1000x1000">
        <Node node="card" at="centre" w="400" fit="height" inside="100" column="" gap="50">
            <Node node="text" with="LayoutItem" preferred="-1,2000"/><Node node="button" h="150"/>
        </Node></Node>)");
    Node& page = *Assets::Get().Create("page");
    page.LayoutNow();
    EXPECT_EQ(page.Find("card")->Size().y, 800);
    EXPECT_EQ(page.Find("text")->Size().y, 600);
    EXPECT_EQ(page.Find("button")->Size().y, 150);
}

TEST_F(LayoutTest, WiresOperations) {
    Panel& panel = Open(R"xml(<Panel>
        <Label name="HeaderText"/>
        <Knob name="knobs" tap="OnOkClicked"/>
        <Knob name="knobs" tap="ShowKey(play_now)" submit="ShowKey"/>
        <Knob name="knobs" tap="OnLater"/>
    </Panel>)xml");
    for (const auto& knob : panel.knobs) knob->pressed();
    panel.knobs[1]->typed("typed");
    engine.Step();
    EXPECT_EQ(panel.calls, "ok play_now typed later ");
}

TEST_F(LayoutTest, RecordsOpenAScope) {
    Panel& panel = Open(R"xml(<Panel>
        <Label name="HeaderText"/>
        <Node name="cities" Name="paris"><Label name="title" text="Paris"/><Node name="container"/></Node>
        <Node name="cities" Name="rome" self="container"><Label name="title Panel.HeaderText" text="Rome"/></Node>
        <Knob tap="OnOkClicked"/>
    </Panel>)xml");
    ASSERT_EQ(panel.cities.size(), 2u);
    EXPECT_EQ(panel.cities[0].Name, "paris");
    EXPECT_EQ(panel.cities[0].title->text, "Paris");
    EXPECT_EQ(panel.cities[1].container->Name(), "cities");
    EXPECT_EQ(panel.cities[1].title->text, "Rome");
    EXPECT_EQ(log.Count("HeaderText is already bound"), 1);
}

TEST_F(LayoutTest, AttributesFillNodesInsideLooksAndAssets) {
    Write("UI/Looks/BigKnob", R"xml(<Knob size="400x140"><Label name="label" node="caption"/></Knob>)xml");
    Write("Tile", R"xml(<Node size="50x60"><Label node="title"/></Node>)xml");
    Panel& panel = Open(R"xml(<Panel row="">
        <BigKnob name="knobs" tap="OnOkClicked" caption="HeaderText" caption.text="Go" h="90"/>
        <BigKnob name="knobs"/>
        <Use asset="Tile" title.text="T"/>
    </Panel>)xml");
    EXPECT_EQ(log.Count(""), 0) << log.Lines().front();
    EXPECT_EQ(panel.HeaderText->text, "Go");
    EXPECT_EQ(panel.knobs[0]->label, panel.HeaderText) << "inner references follow the copy";
    EXPECT_EQ(panel.knobs[1]->label->text, "");
    EXPECT_EQ(panel.knobs[0]->node->Size(), (Vec2{400, 90}));
    EXPECT_EQ(panel.node->Child(2).Size(), (Vec2{50, 60}));
}

TEST_F(LayoutTest, StatesGatherTheirNodes) {
    Panel& panel = Open(R"xml(<Panel>
        <Switch node="mode" states="locked open"/>
        <Label name="HeaderText" in="mode:open"/>
        <Knob tap="OnOkClicked" in="mode:locked,open"/>
    </Panel>)xml");
    const auto& sets = panel.node->GetBelow<Switch>()->Objects;
    ASSERT_EQ(sets.size(), 2u);
    EXPECT_EQ(sets[0].Objects.size(), 1u);
    EXPECT_EQ(sets[1].Objects.size(), 2u);
}

TEST_F(LayoutTest, CopiesKeepTheCurrentFieldsAndConnections) {
    Panel& panel = Open(R"xml(<Panel>
        <Label name="HeaderText"/>
        <Knob name="knobs" tap="OnOkClicked"/>
    </Panel>)xml");
    panel.HeaderText->text = "changed";
    panel.calls = "old";
    panel.knobs[0]->pressed.Add(panel, [&] { panel.calls += "added in code"; });
    panel.target = Node::Create("outside");
    Panel& copy = *Copy(*panel.node).Get<Panel>();
    EXPECT_EQ(copy.HeaderText->text, "changed");
    EXPECT_NE(copy.HeaderText, panel.HeaderText);
    EXPECT_EQ(copy.target, panel.target);
    copy.knobs[0]->pressed();
    EXPECT_EQ(copy.calls, "ok ");
    EXPECT_EQ(panel.calls, "old");
}

TEST_F(LayoutTest, ReportsProblemsWithTheirLine) {
    struct {
        const char *line, *problem;
    } cases[] = {
        {"<Label name='Footer'/>", "no parent component has a field Footer"},
        {"<Knob name='HeaderText'/>", "HeaderText needs a Label, which Knob does not have"},
        {"<Gadget/>", "there is no component or look named Gadget"},
        {"<Label text='a' size='big'/>", "size=\"big\" is invalid"},
        {"<Label txt='a'/>", "Label has no field txt"},
        {"<Label colour='@beige'/>", "the style does not define @beige"},
        {"<Knob tap='OnFoo'/>", "no parent component has an operation OnFoo"},
        {"<Node name='cities'/>", "cities needs title"},
        {"<Use asset='Nowhere'/>", "there is no layout Nowhere"},
        {"<Node in='mode:open'/>", "there is no state switch mode"},
    };
    std::string text = "<Panel>\n";
    for (const auto& c : cases) text += std::string(c.line) + "\n";
    Write("Panel", text + "</Panel>");
    const auto problems = Problems();
    int line = 1;
    for (const auto& c : cases)
        EXPECT_THAT(problems, testing::Contains(fmt::format("Panel.xml:{}: {}", ++line, c.problem)));
    EXPECT_THAT(problems, testing::Contains("Panel.xml:1: nothing calls OnOkClicked of Panel"));
    EXPECT_EQ(problems.size(), std::size(cases) + 1);
}

TEST_F(LayoutTest, PlainLayoutsReplaceMissingOrBrokenOnes) {
    Assets::Get().Expect<Panel>("UI/Missing");
    Assets::Get().Expect<Panel>("UI/Broken");
    Write("UI/Broken", "<Panel>\n<Label>\n</Panel>");
    for (const char* path : {"UI/Missing", "UI/Broken"}) {
        Panel& panel = *Assets::Get().Create(path)->Get<Panel>();
        EXPECT_TRUE(panel.HeaderText);
        panel.node->Find("OnOkClicked")->Get<Knob>()->pressed();
        EXPECT_EQ(panel.calls, "ok ");
    }
    EXPECT_THAT(Problems(), testing::ElementsAre(testing::StartsWith("UI/Broken.xml:3: ")));
    EXPECT_EQ(Assets::Get().Create("UI/Unknown"), nullptr);
    EXPECT_EQ(Assets::Get().Find("../secret", {""}), std::nullopt);
}

} // namespace platform
