/*
 * Tests a few small scene behaviours and text helpers, each scene test on a stage of its own that
 * it steps by hand where physics needs time.
 */
#include <gmock/gmock.h>

#include <regex>

#include "engine/physics/Collider.h"
#include "runtime/scenes/NodePaths.h"
#include "runtime/scenes/RigidbodyStartAsleep.h"
#include "runtime/scenes/ToggleVisibilityButton.h"
#include "runtime/text/LoremIpsumGenerator.h"

namespace Orvex {
namespace {

// The order matters: members end from the last to the first, so the tree goes before its scope and
// the scope before the loop.
struct Stage {
    FrameLoop loop;
    Container scope{loop};
    Own<Node> root = Node::MakeRoot(scope, "root");
};

TEST(ToggleVisibilityButtonTest, ShowsAndHides) {
    Stage stage;
    Node& target = stage.root->AddChild();
    auto& toggle = stage.root->Create<ToggleVisibilityButton>();
    toggle.Target = target;
    using enum ToggleVisibilityButton::ToggleType;
    for (auto [type, active] :
         {std::pair(Toggle, false), {Toggle, true}, {On, true}, {Off, false}, {Off, false}}) {
        toggle.Type = type;
        toggle.ButtonPressed();
        EXPECT_EQ(target.Active(), active);
    }
}

TEST(RigidbodyStartAsleepTest, FallsOnceItIsHit) {
    Stage stage;
    stage.scope.Single<Physics>();
    const auto put = [&](float height) -> RigidBody& {
        Node& node = stage.root->AddChild();
        node.SetLocalPosition({0, height, 0});
        node.Add<Collider>();
        return node.Add<RigidBody>();
    };
    RigidBody& hanging = put(0);
    hanging.Host().Add<RigidbodyStartAsleep>();
    for (int i = 0; i < 50; ++i) stage.loop.Step(0.02);
    EXPECT_NEAR(hanging.Host().Position().y, 0, 1e-3f);
    // This body keeps its gravity and falls from 3 onto the hanging one, whose own gravity the hit
    // turns on; 200 steps of 0.02 leave four seconds for both falls.
    put(3);
    for (int i = 0; i < 200; ++i) stage.loop.Step(0.02);
    EXPECT_LT(hanging.Host().Position().y, -2);
}

TEST(NodePathsTest, LeadFromTheTopOrFromAClone) {
    Stage stage;
    const Node& item = stage.root->AddChild("Panel (Clone)").AddChild("Item");
    EXPECT_EQ(GetPath(item, "."), "root.Panel (Clone).Item");
    // The clone's suffix does not hinder the match but stays in the path; a mere beginning such as
    // "Pan" does not match, and the path then starts at the root.
    EXPECT_EQ(GetHierarchyPathTo(item, "Panel"), "Panel (Clone)/Item");
    EXPECT_EQ(GetHierarchyPathTo(item, "Pan"), "root/Panel (Clone)/Item");
}

TEST(LoremIpsumTest, CountsWordsSentencesAndParagraphs) {
    using Utils::GenerateLoremIpsum;
    // One word and three to five more make four to six a sentence, with three sentences in each of
    // two paragraphs.
    const std::regex sentences("(<p>([a-z]+( [a-z]+){3,5}\\. ){3}</p>){2}");
    EXPECT_TRUE(std::regex_match(GenerateLoremIpsum(3, 6, 2, 2, 2), sentences));
}

}  // namespace
}  // namespace Orvex
