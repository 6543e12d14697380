#include "ui/widgets/AssetInstantiate.h"

#include "app/AssetManager.h"
#include "ui/widgets/GameWidgetTest.h"

namespace client {

TEST_F(GameWidgetTest, ExperimentReplacesLayout) {
    ServiceLocator::AssetManager = std::make_shared<AssetManager>();
    for (const char* name : {"Plain", "Fancy", "Gaudy"}) layouts.Write(name, fmt::format("<Node node='{}'/>", name));
    const struct {
        const char *name, *attributes, *expected;
    } cases[] = {{"the player is not in variant 1", "experimentVariant='1'", "Plain"},
                 {"players outside the experiment are in variant 0", "", "Fancy"},
                 {"variant 0 is less than 1", "experimentVariant='1' variantCheckType='LessThan'", "Fancy"}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        auto& filled = Build<AssetInstantiate>(fmt::format(R"(<AssetInstantiate assetPath="Plain">
            <Node name="experimentAssets" experimentName="tea_party" assetPath="Fancy" {}/>
            <Node name="experimentAssets" experimentName="tea_party" assetPath="Gaudy" {}/>
        </AssetInstantiate>)",
                                                           c.attributes, c.attributes));
        EXPECT_EQ(filled.instantiatedObject->Name(), c.expected);
        const platform::Node& copy = Copy(*filled.node, &screen);
        EXPECT_EQ(copy.ChildCount(), filled.node->ChildCount());
    }
}

} // namespace client
