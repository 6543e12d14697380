#include "platform/core/Log.h"
#include "platform/scene/Engine.h"

#include <gtest/gtest.h>

namespace platform {

namespace {

/// Changes the scene tree at random in each of its hooks, and checks that hooks still run in order.
struct RandomChanger : Component {
    static inline std::mt19937 random;
    static inline int remainingChanges = 0; // changes left in this frame

    static int RandomBelow(int bound) { return int(random() % unsigned(bound)); }
    static std::vector<Node*> AllNodes() {
        std::vector<Node*> nodes = Engine::Get().Roots();
        for (std::size_t i = 0; i < nodes.size(); ++i)
            for (Node* child : nodes[i]->Children()) nodes.push_back(child);
        return nodes;
    }

    static void MakeRandomChange() {
        if (remainingChanges <= 0) return;
        --remainingChanges;
        const auto nodes = AllNodes();
        const auto any = [&]() -> Node& {
            return nodes.empty() ? Node::Create("root") : *nodes[random() % nodes.size()];
        };
        Node &node = any(), &other = any();
        const auto components = node.Components();
        Component* component = components.empty() ? nullptr : components[random() % components.size()];
        switch (RandomBelow(nodes.size() > 60 ? 8 : 12)) {
        case 0: return Destroy(node);
        case 1: return RandomBelow(2) ? DestroyNow(node) : DestroyNow(component);
        case 2: return Destroy(component);
        case 3: return node.SetActive(false);
        case 4: return node.SetActive(true);
        case 5: return component ? component->SetEnabled(RandomBelow(2)) : void();
        case 6: return node.IsWithin(other) ? other.SetParent(nullptr) : node.SetParent(&other, Keep::PlaceOnScreen);
        case 7: return node.SetSize({float(RandomBelow(500)), float(RandomBelow(500))});
        case 8: return (void)Copy(node, RandomBelow(2) ? node.Parent() : nullptr);
        default: Node::Create("node", &node).Add<RandomChanger>();
        }
    }

    bool isCreated = false, isOn = false, hasBegun = false, isGone = false;

private:
    void ExpectOrder(bool inOrder, const char* hook) {
        EXPECT_TRUE(inOrder && !isGone) << hook;
        MakeRandomChange();
    }
    void OnCreated() override { ExpectOrder(!std::exchange(isCreated, true), "created"); }
    void OnEnabled() override { ExpectOrder(isCreated && !std::exchange(isOn, true), "enabled"); }
    void OnFirstFrame() override { ExpectOrder(isOn && !std::exchange(hasBegun, true), "first frame"); }
    void OnFrame() override { ExpectOrder(isOn && hasBegun, "frame"); }
    void OnLateFrame() override { ExpectOrder(isOn && hasBegun, "late frame"); }
    void OnResized() override { ExpectOrder(isOn, "resized"); }
    void OnDisabled() override { ExpectOrder(std::exchange(isOn, false), "disabled"); }
    void OnDestroyed() override {
        ExpectOrder(isCreated && !isOn, "destroyed");
        isGone = true;
    }
};

} // namespace

TEST(HooksTest, RunInOrderDespiteRandomChanges) {
    SetLogLevel(spdlog::level::off); // hides the errors about changes that are impossible
    for (unsigned seed = 0; seed < 40 && !testing::Test::HasFailure(); ++seed) {
        SCOPED_TRACE(seed);
        RandomChanger::random.seed(seed);
        Engine engine;
        engine.AddPhaseCallback(FramePhase::Draw, [](Seconds) {
            for (const Node* node : RandomChanger::AllNodes()) {
                const Node* parent = node->Parent();
                EXPECT_EQ(node->IsActiveInTree(), node->IsActive() && (!parent || parent->IsActiveInTree()));
                for (Component* component : node->Components()) {
                    const auto& changer = static_cast<RandomChanger&>(*component);
                    EXPECT_EQ(changer.isOn, node->IsActiveInTree() && changer.IsEnabled());
                    EXPECT_TRUE(changer.hasBegun || !changer.isOn) << "no drawing before the hook for the first frame";
                }
            }
        });
        for (int frame = 0; frame < 60; ++frame) {
            RandomChanger::remainingChanges = 20;
            for (int i = 0; i < 3; ++i) Node::Create("newcomer").Add<RandomChanger>();
            engine.Step();
        }
    }
    SetLogLevel(spdlog::level::info);
}

} // namespace platform
