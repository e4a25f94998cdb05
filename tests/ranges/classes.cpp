// Range initializers that the host creates by name.
#include "families/corvik/ranges.h"
#include "families/grolt/ranges.h"
#include "families/lumik/ranges.h"
#include "families/nessik/ranges.h"
#include "families/tesk/ranges.h"
#include "families/vondra/ranges.h"
#include "platform/names.h"
#include "platform/qxmdbgu/create.h"
#include "platform/qxtolk3ru/chip.h"
#include "platform/qxvdxfu/experts.h"
#include "ranges/counter.h"
#include "ranges/frequencyOutput.h"
#include "tests/ranges/attributes.h"

using namespace nQXTOLK3X100;

TEST(SensorRanges, areFoundByTheNameInTheChannel) {
  const std::pair<const char*, const tRangeTable&> classes[] = {
      {"nOSTRAX100::nCorvikTempSensor::tSensorChannelARI", initCorvikTempSensorARIAttributeRanges},
      {"nOSTRAX100::nTeskSensorChan::tSensorChannelARI", initTeskSensorChanARIAttributeRanges},
      {"nOSTRAX100::nVondraTBR812CChan::tSensorChannelARI", initVondraTBR812CChanARIAttributeRanges},
      {"nOSTRAX100::nLumikICTempSensor::tSensorChannelARI", initLumikICTempSensorARIAttributeRanges},
      {"nOSTRAX100::nLumikTBR814CChan::tSensorChannelARI", initLumikTBR814CChanARIAttributeRanges},
      {"nOSTRAX100::nGroltSensorChan::tSensorChannelARI", initGroltSensorChanARIAttributeRanges},
      {"nOSTRAX100::nPXIeR594SensorChan::tSensorChannelARI", initR594SensorChanARIAttributeRanges},
  };
  for (const auto& [name, table] : classes) {
    SCOPED_TRACE(name);
    Status status;
    const auto ranges = createAs<nQXMEL200::iAttributeRangeInitializer>(name, status);
    ASSERT_TRUE(ranges);
    // The attributes come from the expected table, so a class that applied another table would
    // leave rows unfilled or with wrong contents.
    tTestAttributes attributes(table);
    ranges->initializeRanges(attributes, status);
    EXPECT_EQ(status.code, 0);
    expectFilled(table, attributes);
  }
}

struct tCounterRanges : ::testing::Test {
  // One entry per counter. The empty name and the byte above 0x7F are there for the conversion to
  // wide characters.
  const char* pfi[4] = {"PFI0", "PFI1", "", "\xE9"};
  tCounterNames names{{pfi, pfi, pfi, pfi}, "FreqOut"};
  tChipCaps caps;
  // Holds pointers to the records above, so a test can change names or caps and the next call sees
  // it.
  tChipDescription chip{&names, &caps};
  tTestAttributes attributes;
  Status status;

  template <class T = iCounterRVIInitializer>
  std::unique_ptr<T> make(const char* name = "nOSTRAX100::tTOLK3CounterNotGarvelUSBRVIInitializer") {
    return createAs<T>(name, status);
  }
  // The reference stays bound to the attribute, so a test can fetch it once and see what each
  // later call writes.
  Name& addName(i32 id) {
    attributes.all[id] = std::make_unique<nQXMEL200::tAttribute<Name>>(id);
    return attributes.at<Name>(id).defaultValue;
  }
};

TEST_F(tCounterRanges, takeNamesFromTheChip) {
  // Only table 3 is replaced, which separates the two sources: for counter 1 the first attribute
  // gets "Ctr1Gate" from here and the second still gets "PFI1".
  const char* gates[4] = {"", "Ctr1Gate", "", ""};
  names.tables[3] = gates;
  const Name &first = addName(6317), &second = addName(6318);
  attributes.add(initTOLK3CounterMeasurement6AttributeRanges);
  make()->initializeMeasurement6Ranges(1, &chip, attributes, status);
  EXPECT_EQ(first, u"Ctr1Gate");
  EXPECT_EQ(second, u"PFI1");
  expectFilled(initTOLK3CounterMeasurement6AttributeRanges, attributes);

  // The second call goes over attributes that are already filled. Counter 3 has an empty gate
  // name, which has to replace "Ctr1Gate" rather than leave it standing.
  make()->initializeMeasurement6Ranges(3, &chip, attributes, status);
  EXPECT_EQ(first, u"");
  EXPECT_EQ(Wide(second), u"\u00E9");  // byte by byte, without a code page
  EXPECT_EQ(status.code, 0);
}

TEST_F(tCounterRanges, missingRecordsLeaveTheSharedRanges) {
  const char* noNames[4] = {};
  tCounterNames withoutTable = names, withoutName = names;
  withoutTable.tables[0] = nullptr;
  withoutName.tables[0] = noNames;
  const tChipDescription empty, noTable{&withoutTable, &caps}, noName{&withoutName, &caps};
  // The chain breaks one step later each time: no chip, a chip without records, records without
  // the table, a table without the name of counter 0.
  const tChipDescription* const descriptions[] = {nullptr, &empty, &noTable, &noName};
  for (const auto& broken : descriptions) {
    // The loop variable is a reference, so its address minus the start of the array is the index
    // of the description.
    SCOPED_TRACE(&broken - descriptions);
    tTestAttributes shared(initTOLK3CounterInputTimebaseAttributeRanges),
        own(initTOLK3CounterMeasurement4AttributeRanges);
    Status failed;
    // The shared timebase ranges are written before the names are looked up, so they are complete
    // despite the error, while the ranges of the measurement itself are not begun. Two sets are
    // needed because each contains the rows of one table.
    make()->initializeMeasurement4Ranges(0, broken, shared, failed);
    EXPECT_EQ(failed.code, code::notFound);
    expectFilled(initTOLK3CounterInputTimebaseAttributeRanges, shared);
    failed.clear();
    make()->initializeMeasurement4Ranges(0, broken, own, failed);
    EXPECT_EQ(own.at<i32>(1945).valueState, nQXMEL200::kNever);
  }
}

TEST_F(tCounterRanges, refuseUnknownCountersAndKinds) {
  const auto ranges = make();
  // Counters run from 0 to 3 and kinds from 1 to 3; each pair is one step outside. The output
  // ranges that all kinds share are filled nevertheless, since the check comes after them.
  for (const auto& [counter, kind] : {std::pair{4u, 1u}, {0u, 0u}, {0u, 4u}}) {
    SCOPED_TRACE(testing::Message() << counter << ' ' << kind);
    tTestAttributes output(initTOLK3CounterOutputAttributeRanges);
    Status failed;
    ranges->initializeMeasurement2Ranges(counter, kind, &chip, output, failed);
    EXPECT_EQ(failed.code, code::internalInconsistency);
    expectFilled(initTOLK3CounterOutputAttributeRanges, output);
  }
}

TEST_F(tCounterRanges, counter2HasALimitOfItsOwn) {
  attributes.add(initTOLK3CounterMeasurement8And9AttributeRanges);
  auto& filter = attributes.at<f64>(8700);
  // Fills the ranges anew for the counter and then tries the value against them. The value is a
  // copy because coerce may change it, and the separate status keeps a refusal away from the next
  // call.
  const auto accepts = [&](u32 counter, f64 value) {
    make()->initializeMeasurement9Ranges(counter, &chip, attributes, status);
    Status own;
    filter.range->coerce(value, 8700, filter.rangeRecord, own);
    return own.isNotFatal();
  };
  EXPECT_TRUE(accepts(1, 1e-9));
  // The same attribute was open for this value a moment ago, so the call for counter 2 has to
  // replace the range that counter 1 left. The limit of counter 2 lies above 1e-9 and not above
  // 1e-6.
  EXPECT_FALSE(accepts(2, 1e-9));
  EXPECT_TRUE(accepts(2, 1e-6));
  EXPECT_EQ(status.code, 0);
}

TEST_F(tCounterRanges, frequencyOutputFollowsTheChip) {
  const auto ranges = make<iFREQOUTRVIInitializer>("nOSTRAX100::tTOLK3FREQOUT_RVIInitializer");
  attributes.add(initTOLK3FREQOUTChannelAttributeRanges);
  attributes.add(initTOLK3FREQOUTTimingAttributeRanges);
  ranges->initializeChannelRanges(&chip, attributes, status);
  ranges->initializeTimingRanges(&chip, attributes, status);
  EXPECT_EQ(attributes.at<Name>(6369).coerced, u"FreqOut");
  // Without a reference clock the chip gets the shorter timing table, which leaves this attribute
  // alone. The flag is read on each call, so the same object fills the full table after the
  // change.
  EXPECT_EQ(attributes.at<f64>(attribute::referenceClockRate).valueState, nQXMEL200::kNever);
  caps.hasReferenceClock = true;
  ranges->initializeTimingRanges(&chip, attributes, status);
  expectFilled(initTOLK3FREQOUTTimingAttributeRanges, attributes);
  EXPECT_EQ(status.code, 0);

  const tChipDescription empty;
  // Unlike the counter measurements, the channel ranges are not touched at all when the chip has
  // no records.
  tTestAttributes untouched(initTOLK3FREQOUTChannelAttributeRanges);
  ranges->initializeChannelRanges(&empty, untouched, status);
  EXPECT_EQ(status.code, code::notFound);
  EXPECT_EQ(untouched.at<i32>(6325).valueState, nQXMEL200::kNever);
  // A status that still held the first error would pass the next check even if the null chip went
  // unnoticed.
  status.clear();
  ranges->initializeTimingRanges(nullptr, untouched, status);
  EXPECT_EQ(status.code, code::notFound);
}
