// The channels of a device in one task.
#include "qxmiox/channels/scanlist.h"

#include "families/vondra/ranges.h"
#include "tests/qxmiox/ai/channel/fixture.h"

struct tScanlist : testing::Test {
  tTestDevice device{"PXIe-R812", &initVondraChannelAttributeRanges};
  tPXIe_QVScanlist<tTestChannel>& scanlist = device.scanlist;
  Status status;
};

TEST_F(tScanlist, Lead) {
  EXPECT_EQ(scanlist.findFirstFlaggedChannel(status), nullptr);
  EXPECT_EQ(status.code, 0);
  EXPECT_EQ(scanlist.findFirstFlaggedChannel(status, true), nullptr);
  EXPECT_EQ(status.code, code::internalInconsistency);
  status.clear();
  device.add(u"ai0").at<u32>(attribute::scanlistFlag).coerced = 0;
  tTestChannel& second = device.add(u"ai1");
  EXPECT_EQ(scanlist.findFirstFlaggedChannel(status, true), &second);
}

TEST_F(tScanlist, Lookups) {
  device.add(u"ai2");
  tTestChannel* named = device.add(u"Pressure", u"ai5", status);
  EXPECT_EQ(scanlist.findChannelByName(u"PRESSURE", status), named);
  EXPECT_EQ(scanlist.findChannelByPhysicalName(u"AI5", status), named);
  EXPECT_EQ(scanlist.findChannelByName(u"ai5", status), nullptr);
  EXPECT_EQ(named->getIndexInScanlist(status), 1u);
  EXPECT_EQ(status.code, 0);
  EXPECT_EQ(scanlist.getChannel(2, status), nullptr);
  EXPECT_EQ(status.code, code::selectorOutOfRange);

  status.clear();
  scanlist.checkDuplicateChannel(u"AI5", u"other", {}, status);
  EXPECT_EQ(status.code, code::duplicateChannel);
  EXPECT_EQ(itemsOf<Wide>(status, report::requestedChannel), std::vector<Wide>{u"other"});
  EXPECT_EQ(device.add(u"other", u"ai6", status), nullptr);  // after an error nothing is added
  EXPECT_EQ(scanlist.getNumberOfChannels(), 2u);
  status.clear();
  scanlist.removeChannel(u"pressure", status);
  EXPECT_EQ(scanlist.getNumberOfChannels(), 1u);
}

TEST_F(tScanlist, InternalChannelsLast) {
  const u32 numbers[] = {32, 0, 33, 1};
  for (u32 i = 0; i < 4; ++i) device.add(Wide(u"ai") + static_cast<char16_t>(u'0' + i)).number = numbers[i];
  scanlist.moveInternalChannelsLast(status);
  std::vector<u32> order;
  scanlist.getChannelNumbers(order, status);
  EXPECT_EQ(order, (std::vector<u32>{0, 1, 32, 33}));
}

TEST_F(tScanlist, TriggerSources) {
  device.add(u"ai0");
  device.add(u"ai1");
  tChannelNameAttribute known{attribute::pauseTriggerAnalogSource}, unknown{attribute::referenceTriggerAnalogSource};
  known.setValue(u"AI1", status);
  unknown.setValue(u"ai2", status);
  verifyChannelNamesInScanlist(nullptr, &known, scanlist, status);
  EXPECT_EQ(status.code, 0);
  verifyChannelNamesInScanlist(&known, &unknown, scanlist, status);
  EXPECT_EQ(status.code, code::triggerSourceNotInTask);
  EXPECT_EQ(attributesOf(status), std::vector<i32>{attribute::referenceTriggerAnalogSource});
  EXPECT_EQ(itemsOf<Wide>(status, report::allowedNames), (std::vector<Wide>{u"ai0", u"ai1"}));
}
