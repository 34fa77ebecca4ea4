/*
 * Runs a simulated phone through a shared AR session and checks when the marker for its map is
 * shown. The construction helper creates the networking and the AR session during a Step; the test
 * then runs and joins them, lets a map appear, and gives the phone its place by marker scanning.
 */
#include <gtest/gtest.h>

#include "sightframe/kit/tests/ArScene.h"
#include "sightframe/networking/Install.h"
#include "sightframe/networking/helpers/ARMapVisualizationRenderer.h"
#include "sightframe/networking/helpers/SightframeConstructionHelper.h"
#include "standins/ar/PeerHall.h"

namespace Sightframe {
namespace {

// A phone that shares what it sees of the yard.
TEST(SharedPlaceTest, MapsAreMarkedOnceThePhoneKnowsWhereItIs) {
    // Declared before the scene, so the hall outlives the peer service that refers to it.
    Orvex::StandIns::PeerHall hall;
    ArScene scene;
    scene.scope.Instance<PeerService>(hall);
    InstallNetworking(scene.scope, "Yard");
    scene.phone.SetDbowUrl("https://sightframe.orvex.invalid/dbow_b50_l3.bin");
    auto& markers = scene.root->Create<ARMapVisualizationRenderer>();
    auto& opened = scene.root->Create<SightframeConstructionHelper>();
    opened.SightframeObject = SightframeConstructionHelper::SightframeObjectType::ARMultipeer;
    scene.Step();
    IARNetworking* shared = scene.scope.Get<ARNetworking>().Current();
    ASSERT_TRUE(shared);
    shared->ARSession().Run(ARSharedTrackingConfiguration());
    shared->Networking().Join(ToBytes("yard"));
    scene.StepFor(1.5f);
    ASSERT_EQ(markers.Host().Children().size(), 1u);
    const Node& marker = *markers.Host().Children()[0];
    // The map is there but its marker stays hidden until the peer state becomes Stable.
    EXPECT_FALSE(marker.Active());
    EXPECT_EQ(marker.LocalScale(), glm::vec3(0.05f));

    shared->InitializeForMarkerScanning({glm::vec3(0)});
    scene.StepFor(0.5f);
    EXPECT_EQ(shared->LocalPeerState(), PeerState::Stable);
    EXPECT_TRUE(marker.Active());

    // Destroying the helper's node ends both sessions, so shared must not be used from here on.
    opened.Host().Destroy();
    scene.Step();
    EXPECT_FALSE(scene.scope.Get<ARNetworking>().Current());
    EXPECT_FALSE(scene.scope.Get<ARSession>().Current());
}

}  // namespace
}  // namespace Sightframe
