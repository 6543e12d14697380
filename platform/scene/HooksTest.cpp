#include "platform/core/Log.h"
#include "platform/scene/Engine.h"

#include <gtest/gtest.h>

namespace platform {

namespace {

/// Changes the scene tree at random in each of its hooks, and checks that hooks still run in order.
struct Pixie : Component {
    static inline std::mt19937 random;
    static inline int pranks = 0; // changes left in this frame

    static int Dice(int sides) { return int(random() % unsigned(sides)); }
    static std::vector<Node*> Everyone() {
        std::vector<Node*> nodes = Engine::Get().Roots();
        for (std::size_t i = 0; i < nodes.size(); ++i)
            for (Node* child : nodes[i]->Children()) nodes.push_back(child);
        return nodes;
    }

    static void PlayPrank() {
        if (pranks <= 0) return;
        --pranks;
        const auto nodes = Everyone();
        const auto any = [&]() -> Node& {
            return nodes.empty() ? Node::Create("root") : *nodes[random() % nodes.size()];
        };
        Node &node = any(), &other = any();
        const auto components = node.Components();
        Component* component = components.empty() ? nullptr : components[random() % components.size()];
        switch (Dice(nodes.size() > 60 ? 8 : 12)) {
        case 0: return Destroy(node);
        case 1: return Dice(2) ? DestroyNow(node) : DestroyNow(component);
        case 2: return Destroy(component);
        case 3: return node.SetActive(false);
        case 4: return node.SetActive(true);
        case 5: return component ? component->SetEnabled(Dice(2)) : void();
        case 6: return node.IsWithin(other) ? other.SetParent(nullptr) : node.SetParent(&other, Keep::PlaceOnScreen);
        case 7: return node.SetSize({float(Dice(500)), float(Dice(500))});
        case 8: return (void)Copy(node, Dice(2) ? node.Parent() : nullptr);
        default: Node::Create("node", &node).Add<Pixie>();
        }
    }

    bool isCreated = false, isOn = false, hasBegun = false, isGone = false;

private:
    void Expect(bool inOrder, const char* hook) {
        EXPECT_TRUE(inOrder && !isGone) << hook;
        PlayPrank();
    }
    void OnCreated() override { Expect(!std::exchange(isCreated, true), "created"); }
    void OnEnabled() override { Expect(isCreated && !std::exchange(isOn, true), "enabled"); }
    void OnFirstFrame() override { Expect(isOn && !std::exchange(hasBegun, true), "first frame"); }
    void OnFrame() override { Expect(isOn && hasBegun, "frame"); }
    void OnLateFrame() override { Expect(isOn && hasBegun, "late frame"); }
    void OnResized() override { Expect(isOn, "resized"); }
    void OnDisabled() override { Expect(std::exchange(isOn, false), "disabled"); }
    void OnDestroyed() override {
        Expect(isCreated && !isOn, "destroyed");
        isGone = true;
    }
};

} // namespace

TEST(HooksTest, KeepTheirOrderWhateverTheyDo) {
    SetLogLevel(spdlog::level::off); // hides the errors that impossible changes log
    for (unsigned seed = 0; seed < 40 && !testing::Test::HasFailure(); ++seed) {
        SCOPED_TRACE(seed);
        Pixie::random.seed(seed);
        Engine engine;
        engine.At(FramePhase::Draw, [](Seconds) {
            for (const Node* node : Pixie::Everyone()) {
                const Node* parent = node->Parent();
                EXPECT_EQ(node->IsActiveInTree(), node->IsActive() && (!parent || parent->IsActiveInTree()));
                for (Component* component : node->Components()) {
                    const auto& pixie = static_cast<Pixie&>(*component);
                    EXPECT_EQ(pixie.isOn, node->IsActiveInTree() && pixie.IsEnabled());
                    EXPECT_TRUE(pixie.hasBegun || !pixie.isOn) << "no drawing before the hook for the first frame";
                }
            }
        });
        for (int frame = 0; frame < 60; ++frame) {
            Pixie::pranks = 20;
            for (int i = 0; i < 3; ++i) Node::Create("newcomer").Add<Pixie>();
            engine.Step();
        }
    }
    SetLogLevel(spdlog::level::info);
}

} // namespace platform
