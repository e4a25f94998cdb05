// All tables, as data.
#include <set>

#include "families/corvik/ranges.h"
#include "families/fendra/ranges.h"
#include "families/grolt/ranges.h"
#include "families/halvek/ranges.h"
#include "families/lumik/ranges.h"
#include "families/mezzik/ranges.h"
#include "families/nessik/ranges.h"
#include "families/orlin/ranges.h"
#include "families/r573/ranges.h"
#include "families/sarnix/ranges.h"
#include "families/tesk/ranges.h"
#include "families/vondra/ranges.h"
#include "families/yurek/ranges.h"
#include "families/zaphel/ranges.h"
#include "platform/names.h"
#include "ranges/counter.h"
#include "ranges/frequencyOutput.h"
#include "tests/ranges/attributes.h"

// Name and address come from the same token, so the trace of a failure cannot point to a different
// table.
#define TABLE(name) \
  { #name, &name }
// Both tests below run over this list, and a table that is missing here is checked by neither. The
// order has no effect, because each table gets attributes of its own. The entries are pointers and
// not copies: expectFilled compares the addresses of the valid values, which have to be those in
// the table itself.
static const struct {
  const char* name;
  const tRangeTable* table;
} tables[] = {
    TABLE(initAORefactorDeviceAttributeRanges),
    TABLE(initAORefactorTimingAttributeRanges),
    TABLE(initAORefactorChannelAttributeRanges),
    TABLE(initCorvikDeviceAttributeRanges),
    TABLE(initCorvikTimingAttributeRanges),
    TABLE(initCorvikChannelAttributeRanges),
    TABLE(initCorvikChannel258AttributeRanges),
    TABLE(initCorvikTempSensorChannelAttributeRanges),
    TABLE(initCorvikTempSensorARIAttributeRanges),
    TABLE(initTOLK3CounterDeviceAttributeRanges),
    TABLE(initTOLK3CounterTimingAttributeRanges),
    TABLE(initTOLK3CounterTriggerAttributeRanges),
    TABLE(initTOLK3CounterChannelAttributeRanges),
    TABLE(initTOLK3CounterInputAttributeRanges),
    TABLE(initTOLK3CounterInputTimebaseAttributeRanges),
    TABLE(initTOLK3CounterOutputAttributeRanges),
    TABLE(initTOLK3CounterMeasurement1AttributeRanges),
    TABLE(initTOLK3CounterMeasurement2Kind1AttributeRanges),
    TABLE(initTOLK3CounterMeasurement2Kind2AttributeRanges),
    TABLE(initTOLK3CounterMeasurement2Kind3AttributeRanges),
    TABLE(initTOLK3CounterMeasurement3AttributeRanges),
    TABLE(initTOLK3CounterMeasurement4AttributeRanges),
    TABLE(initTOLK3CounterMeasurement5AttributeRanges),
    TABLE(initTOLK3CounterMeasurement6AttributeRanges),
    TABLE(initTOLK3CounterMeasurement7AttributeRanges),
    TABLE(initTOLK3CounterMeasurement8And9AttributeRanges),
    TABLE(initTOLK3CounterMeasurement8AttributeRanges),
    TABLE(initTOLK3CounterMeasurement9AttributeRanges),
    TABLE(initTOLK3CounterMeasurement10Kind1AttributeRanges),
    TABLE(initTOLK3CounterMeasurement10Kind2AttributeRanges),
    TABLE(initTOLK3CounterMeasurement10Kind3AttributeRanges),
    TABLE(initTOLK3CounterMeasurement8And9Counter2AttributeRanges),
    TABLE(initFendraDeviceAttributeRanges),
    TABLE(initFendraTimingAttributeRanges),
    TABLE(initFendraChannelAttributeRanges),
    TABLE(initFendraRawInternalDeviceAttributeRanges),
    TABLE(initFendraRawInternalTimingAttributeRanges),
    TABLE(initFendraRawInternalChannelAttributeRanges),
    TABLE(initTOLK3FREQOUTChannelAttributeRanges),
    TABLE(initTOLK3FREQOUTShortTimingAttributeRanges),
    TABLE(initTOLK3FREQOUTTimingAttributeRanges),
    TABLE(initGroltDeviceAttributeRanges),
    TABLE(initGroltTimingAttributeRanges),
    TABLE(initGroltChannelAttributeRanges),
    TABLE(initGroltSensorChanARIAttributeRanges),
    TABLE(initHalvekDeviceAttributeRanges),
    TABLE(initHalvekTimingAttributeRanges),
    TABLE(initHalvekChannelAttributeRanges),
    TABLE(initHalvekChannelIndex0To31AttributeRanges),
    TABLE(initHalvekChannelIndex32To39AttributeRanges),
    TABLE(initHalvekChannelIndex40UpAttributeRanges),
    TABLE(initLumikDeviceAttributeRanges),
    TABLE(initLumikTimingAttributeRanges),
    TABLE(initLumikChannelAttributeRanges),
    TABLE(initLumikVoltageOrCurrentAttributeRanges),
    TABLE(initLumikHighVoltageAttributeRanges),
    TABLE(initLumikTempSensorChannelAttributeRanges),
    TABLE(initLumikICTempSensorARIAttributeRanges),
    TABLE(initLumikTBR814CChanARIAttributeRanges),
    TABLE(initLumikSlowTimingAttributeRanges),
    TABLE(initLumikFastTimingAttributeRanges),
    TABLE(initMezzikDeviceAttributeRanges),
    TABLE(initMezzikTimingAttributeRanges),
    TABLE(initMezzikChannelAttributeRanges),
    TABLE(initNessikDeviceAttributeRanges),
    TABLE(initNessikTimingAttributeRanges),
    TABLE(initNessikChannelAttributeRanges),
    TABLE(initNessikR594ChannelAttributeRanges),
    TABLE(initNessikR595ChannelAttributeRanges),
    TABLE(initR594SensorChanARIAttributeRanges),
    TABLE(initOrlinDeviceAttributeRanges),
    TABLE(initDSATimingAttributeRanges),
    TABLE(initR845DSATimingAttributeRanges),
    TABLE(initR846DSATimingAttributeRanges),
    TABLE(initOrlinChannelAttributeRanges),
    TABLE(initR573AIDeviceAttributeRanges),
    TABLE(initR573AITimingAttributeRanges),
    TABLE(initR573AIChannelAttributeRanges),
    TABLE(initR573AODeviceAttributeRanges),
    TABLE(initR573AOResamplingDeviceAttributeRanges),
    TABLE(initR573AOTimingAttributeRanges),
    TABLE(initR573AOChannelAttributeRanges),
    TABLE(initR573AOFuncGenChannelAttributeRanges),
    TABLE(initR573InternalDeviceAttributeRanges),
    TABLE(initR573InternalTimingAttributeRanges),
    TABLE(initR573InternalChannelAttributeRanges),
    TABLE(initTeskDeviceAttributeRanges),
    TABLE(initTeskTimingAttributeRanges),
    TABLE(initTeskChannelAttributeRanges),
    TABLE(initTeskSensorChanARIAttributeRanges),
    TABLE(initVondraDeviceAttributeRanges),
    TABLE(initVondraTimingAttributeRanges),
    TABLE(initVondraChannelAttributeRanges),
    TABLE(initVondraTBR812CChanARIAttributeRanges),
    TABLE(initYurekDeviceAttributeRanges),
    TABLE(initYurekTimingAttributeRanges),
    TABLE(initYurekChannelAttributeRanges),
    TABLE(initZaphelAODeviceAttributeRanges),
    TABLE(initZaphelAOTimingAttributeRanges),
    TABLE(initZaphelAOChannelAttributeRanges),
    TABLE(initZaphelCalAIDeviceAttributeRanges),
    TABLE(initZaphelCalAITimingAttributeRanges),
    TABLE(initZaphelCalAIChannelAttributeRanges),
};

// The attributes are made from the rows of the table, so each id exists with the fitting type and
// no row can be passed over as missing. What differs afterwards comes from the filling itself.
TEST(RangeTables, everyRowArrivesInItsAttribute) {
  for (const auto& [name, table] : tables) {
    SCOPED_TRACE(name);
    tTestAttributes attributes(*table);
    Status status;
    (*table)(attributes, status);
    EXPECT_EQ(status.code, 0);
    expectFilled(*table, attributes);

    // The map keeps one attribute per id, so a repeated id makes it smaller than the number of
    // rows: 10 rows with one id twice give 9 attributes. The comparison above can miss this, since
    // two equal rows without valid values both match the one attribute. The rows are spread over
    // several runs, so their sizes are added up, and a repetition across two runs is found as
    // well.
    std::size_t rows = 0;
    for (const auto& run : table->runs) rows += run.size();
    EXPECT_EQ(attributes.all.size(), rows) << "an attribute stands twice in the table";
  }
}

// A value that the user reads from a new task can be set again. These attributes start outside their valid values, and
// any value set there has to be another one.
TEST(RangeTables, defaultsAreValid) {
  using namespace attribute;
  // An id listed here is exempt in every table, also in those where its default would be valid, so
  // each entry weakens the test for all families. The last one is given as a plain number.
  const std::set<i32> exceptions{inputMeasurementType, timebaseRate,           sampleTimingType,
                                 startTriggerSource,   inputRangeHigh,         inputRangeLow,
                                 timingEngine,         inputTransferMechanism, 8700};
  for (const auto& [name, table] : tables) {
    SCOPED_TRACE(name);
    tTestAttributes attributes(*table);
    // The result of the filling is not checked again here. A table that stopped early would leave
    // attributes without a range, and those are skipped below; the test before this one is what
    // catches that.
    Status status;
    (*table)(attributes, status);
    // The visitor is called once per row with the concrete type of its content, which gives the
    // attribute type for the cast and lets coerce work on the real value type.
    tTestAttributes::forEachRow(*table, [&](const ranges::tRow& row, const auto& content) {
      using A = typename ranges::tAttributeOf<std::decay_t<decltype(content.initial)>>::type;
      auto& attribute = dynamic_cast<A&>(*attributes.all.at(row.id));
      // Without a range there is nothing that could refuse the default. The return leaves the
      // visitor for this row alone, and the walk continues with the next.
      if (!attribute.range || exceptions.contains(row.id)) return;
      // A copy, because coerce works on the value in place. That is why two checks follow: a
      // default of 7 that the range turned into 8 would give no error and fail only in the
      // comparison.
      auto value = attribute.defaultValue;
      // A new status for each row, so that one bad default does not hide the others; the row id in
      // the message tells them apart.
      Status own;
      attribute.range->coerce(value, row.id, attribute.rangeRecord, own);
      EXPECT_EQ(own.code, 0) << row.id;
      EXPECT_EQ(value, attribute.defaultValue) << row.id;
    });
  }
}
