#include "content/TestTemplates.h"
#include "game/FeatureList.h"
#include "platform/core/Log.h"
#include "platform/draw/Pictures.h"
#include "platform/scene/Engine.h"
#include "state/experiments/ExperimentManager.h"
#include "state/Requirements.h"
#include "state/ViewRequirements.h"
#include "ui/Loc.h"

#include <gtest/gtest.h>

namespace client {

using google::protobuf::FieldDescriptor;
using google::protobuf::Message;

namespace {

/// Every message of this type within another one.
template <class Part> void VisitAll(const Message& whole, const std::function<void(const Part&)>& visit) {
    if (const auto* part = dynamic_cast<const Part*>(&whole)) return visit(*part);
    const auto& reflection = *whole.GetReflection();
    std::vector<const FieldDescriptor*> fields;
    reflection.ListFields(whole, &fields);
    for (const auto* field : fields) {
        if (field->cpp_type() != FieldDescriptor::CPPTYPE_MESSAGE) continue;
        if (!field->is_repeated()) {
            VisitAll(reflection.GetMessage(whole, field), visit);
            continue;
        }
        for (int i = 0; i < reflection.FieldSize(whole, field); ++i)
            VisitAll(reflection.GetRepeatedMessage(whole, field, i), visit);
    }
}

} // namespace

class ContentTest : public testing::Test {
protected:
    template <class Part>
    void Check(const std::function<bool(const Part&)>& isThere, const std::function<std::string(const Part&)>& name) {
        for (const auto& [etid, recordName] : content->Index()->entity_id_to_name())
            VisitAll<Part>(*content->GetEntityTemplateById(etid), [&](const Part& part) {
                EXPECT_TRUE(isThere(part)) << recordName << " names " << name(part);
            });
    }
    const std::shared_ptr<EntityTemplateManager> content = PackedTemplates();
};

TEST_F(ContentTest, ItsPicturesExist) {
    const platform::Engine engine;
    // Layouts come with the screens that they belong to.
    Check<game::AssetRef>(
        [](const auto& asset) { return !asset.path().starts_with("Art/") || platform::FindPicture(asset.path()); },
        [](const auto& asset) { return asset.path(); });
}

TEST_F(ContentTest, ItsTextsExist) {
    Check<game::LocalizationKey>([](const auto& text) { return Loc::HasKey(text.sheet(), text.key()); },
                                 [](const auto& text) { return text.key(); });
    for (const auto* resource : content->GetEntityTemplatesByTag(game::Resource)) {
        const std::string name = content->GetEntityTemplateName(resource->entity_template_id());
        EXPECT_TRUE(Loc::HasKey(game::Resources, name)) << name;
        EXPECT_TRUE(Loc::HasKey(game::Resources, name + "_plural")) << name;
        EXPECT_FALSE(resource->components().asset().icon().path().empty()) << name;
    }
}

TEST_F(ContentTest, RewardsAndPricesNameResources) {
    const auto isResource = [&](int etid) {
        return game::FindComponent<game::ResourceComponent>(*content, etid) != nullptr;
    };
    Check<game::Grant>(
        [&](const auto& grant) {
            return grant.grant_type() != game::ResourceGrant || isResource(grant.grant_subject_id());
        },
        [](const auto& grant) { return grant.ShortDebugString(); });
    Check<game::Requirement>(
        [&](const auto& price) {
            return price.requirement_type() != game::ResourceRequirement || isResource(price.check_subject_id());
        },
        [](const auto& price) { return price.ShortDebugString(); });
}

TEST_F(ContentTest, ThePlayerKnowsAnAnswerToEachRequirement) {
    const platform::Engine engine;
    RegisterFeatures();
    game::LivePlayer player(content);
    game::InitializeExperiments(player, "{}");
    Check<game::Requirement>(
        [&](const auto& requirement) {
            game::RequirementList list;
            *list.Add() = requirement;
            const auto isAnswered = [&](const auto& values) {
                const platform::LogRecorder log;
                (void)game::CheckRequirements(list, values, platform::UtcClock::now());
                return log.Lines().empty();
            };
            return isAnswered(player) || isAnswered(ViewRequirementsManager(player)); // lessons ask both
        },
        [](const auto& requirement) { return requirement.ShortDebugString(); });
}

} // namespace client
