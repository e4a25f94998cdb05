// Names and numbers that exist from load to unload.
#include <gtest/gtest.h>

#include "registration/dsaTimebase.h"
#include "registration/engineNames.h"

TEST(EngineNames, FollowOneRule) {
  using namespace nOSTRAX100;
  const std::pair<const tEngineNames*, std::size_t> layouts[]{
      {&kTwoEngines, 2}, {&kTwoEnginesWithoutReferenceTrigger, 2}, {&kThreeEngines, 3}, {&kFourEngines, 4}};
  for (const auto& layout : layouts) {
    SCOPED_TRACE(&layout - layouts);
    const auto& [names, engines] = layout;
    const std::pair<std::span<const std::u16string_view>, const char16_t*> kinds[]{
        {names->syncPulse, u"/SyncPulse"},
        {names->startTrigger, u"/StartTrigger"},
        {names->sampleClock, u"/SampleClock"},
        {names->sampleClockTimebase, u"/SampleClockTimebase"},
        {names->engine, u""},
        {names->referenceTrigger, u"/ReferenceTrigger"}};
    for (const auto& [list, kind] : kinds) {
      if (names == &kTwoEnginesWithoutReferenceTrigger && list.empty()) continue;
      ASSERT_EQ(list.size(), engines) << testing::PrintToString(Wide(kind));
      for (std::size_t i = 0; i < engines; ++i) {
        EXPECT_EQ(list[i], Wide(u"te") + static_cast<char16_t>(u'0' + i) + kind);
      }
    }
    EXPECT_TRUE(names->pauseTrigger.empty());
  }
  EXPECT_TRUE(kTwoEnginesWithoutReferenceTrigger.referenceTrigger.empty());
}

TEST(DsaTimebase, ToTheLastBit) {
  EXPECT_EQ(dsaTimebase::frequency, 26214400.003664196);
  EXPECT_EQ(dsaTimebase::halfFrequency, 13107200.001832098);
  EXPECT_EQ(dsaTimebase::latency, 0.0019998931881970213);
}
