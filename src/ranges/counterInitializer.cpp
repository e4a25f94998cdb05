// The host makes this class for every counter task and asks it for the ranges that the task needs.
#include <algorithm>

#include "foundation/text.h"
#include "platform/names.h"
#include "platform/qxmdbgu/create.h"
#include "platform/qxmdbgu/errors.h"
#include "platform/qxtolk3ru/chip.h"
#include "ranges/counter.h"

namespace {
using nQXMEL200::iAttributeProvider;
using nQXTOLK3X100::tChipDescription;

constexpr std::string_view source = "qxmiox/tolk3/rvi/tTOLK3CounterNotGarvelUSBRVIInitializer";

struct tCounterName {  // attribute that takes the name of a counter, and the chip's table of these names
  // 0 marks an unused slot, which initialize skips.
  i32 id = 0;
  u32 table = 0;
};
// Describes one case that initialize can look up by number and kind. Unused entries stay zero or
// null and are passed over, so a case fills in only what it needs. Measurements without kinds keep
// kind at 1, and callers must pass 1 for them.
struct tMeasurement {
  u32 number = 0, kind = 1;
  tCounterName names[3] = {};
  const tRangeTable* ranges[2] = {};
  const tRangeTable* counter2 = nullptr;  // follows on counter 2
};
// The pair of number and kind has to be unique, because the search stops at the first match.
// Measurements 8 and 9 share their names, first table and counter 2 table and differ in the second
// table. A new measurement needs an entry here as well as its ranges in counter.cpp.
constexpr tMeasurement measurements[] = {
    {.number = 1,
     .names = {{6343, 1}, {8673, 3}, {12209, 0}},
     .ranges = {&initTOLK3CounterMeasurement1AttributeRanges}},
    {.number = 2, .kind = 1, .names = {{6369, 2}}, .ranges = {&initTOLK3CounterMeasurement2Kind1AttributeRanges}},
    {.number = 2, .kind = 2, .names = {{6369, 2}}, .ranges = {&initTOLK3CounterMeasurement2Kind2AttributeRanges}},
    {.number = 2, .kind = 3, .names = {{6369, 2}}, .ranges = {&initTOLK3CounterMeasurement2Kind3AttributeRanges}},
    {.number = 3, .names = {{6308, 0}}, .ranges = {&initTOLK3CounterMeasurement3AttributeRanges}},
    {.number = 4, .names = {{6306, 0}}, .ranges = {&initTOLK3CounterMeasurement4AttributeRanges}},
    {.number = 5, .names = {{6320, 0}}, .ranges = {&initTOLK3CounterMeasurement5AttributeRanges}},
    {.number = 6, .names = {{6317, 3}, {6318, 0}}, .ranges = {&initTOLK3CounterMeasurement6AttributeRanges}},
    {.number = 7, .names = {{6314, 0}}, .ranges = {&initTOLK3CounterMeasurement7AttributeRanges}},
    {.number = 8,
     .names = {{8605, 1}, {8606, 3}, {8607, 0}},
     .ranges = {&initTOLK3CounterMeasurement8And9AttributeRanges, &initTOLK3CounterMeasurement8AttributeRanges},
     .counter2 = &initTOLK3CounterMeasurement8And9Counter2AttributeRanges},
    {.number = 9,
     .names = {{8605, 1}, {8606, 3}, {8607, 0}},
     .ranges = {&initTOLK3CounterMeasurement8And9AttributeRanges, &initTOLK3CounterMeasurement9AttributeRanges},
     .counter2 = &initTOLK3CounterMeasurement8And9Counter2AttributeRanges},
    {.number = 10, .kind = 1, .names = {{12052, 0}}, .ranges = {&initTOLK3CounterMeasurement10Kind1AttributeRanges}},
    {.number = 10, .kind = 2, .names = {{12044, 0}}, .ranges = {&initTOLK3CounterMeasurement10Kind2AttributeRanges}},
    {.number = 10, .kind = 3, .names = {{12036, 0}}, .ranges = {&initTOLK3CounterMeasurement10Kind3AttributeRanges}},
};

// Looks up the counter's name in the chip's table and stores it as a wide string under name.id. A
// null chip, names, table or entry raises notFound instead of adding the attribute. The index is
// not checked here: initialize limits it to 0 to 3, so each table needs at least four entries.
void appendWidenedTableName(u32 counter, const tCounterName& name, const tChipDescription* chip,
                            iAttributeProvider& map, Status& status) {
  const char* const* table = chip && chip->names ? chip->names->tables[name.table] : nullptr;
  if (!table || !table[counter]) return raise(status, {code::notFound, source});
  initStringAttribute(map, name.id, widenString(table[counter]).c_str(), status);
}

// Applies a case in fixed order: names, range tables, then the extra table for counter 2. For
// measurement 9 on counter 2, 8605 comes from tables[1][2], 8606 from tables[3][2] and 8607 from
// tables[0][2]; the common table, the one for measurement 9 and the row 8700 follow.
void initialize(u32 number, u32 kind, u32 counter, const tChipDescription* chip, iAttributeProvider& map,
                Status& status) {
  const auto found = std::find_if(std::begin(measurements), std::end(measurements),
                                  [&](const tMeasurement& m) { return m.number == number && m.kind == kind; });
  // An unknown pair, such as measurement 2 with kind 4, or a counter above 3 ends here before
  // found is used or a name table is indexed.
  if (found == std::end(measurements) || counter > 3) {
    return raise(status, {code::internalInconsistency, source});
  }
  for (const tCounterName& name : found->names) {
    // A missing name does not end the loop; the remaining names and the tables are still handed
    // the same status.
    if (name.id) appendWidenedTableName(counter, name, chip, map, status);
  }
  for (const tRangeTable* ranges : found->ranges) {
    if (ranges) (*ranges)(map, status);
  }
  if (counter == 2 && found->counter2) (*found->counter2)(map, status);
}

// Used for measurements 1, 8 and 9, which have a single kind and get no timebase rows. The general
// input rows go in before initialize checks number and counter.
void initializeInput(u32 number, u32 counter, const tChipDescription* chip, iAttributeProvider& map, Status& status) {
  initTOLK3CounterInputAttributeRanges(map, status);
  initialize(number, 1, counter, chip, map, status);
}

// Does the same with the timebase rows in between, and passes kind on because measurement 10 has
// three.
void initializeTimedInput(u32 number, u32 kind, u32 counter, const tChipDescription* chip, iAttributeProvider& map,
                          Status& status) {
  initTOLK3CounterInputAttributeRanges(map, status);
  initTOLK3CounterInputTimebaseAttributeRanges(map, status);
  initialize(number, kind, counter, chip, map, status);
}
}  // namespace

namespace nOSTRAX100 {
// Maps each request of the host to the tables and helpers above. It declares no data of its own,
// so what a call adds depends only on its arguments. The first parameters of the device, timing
// and channel methods are unnamed because every counter gets the same ranges there.
class tTOLK3CounterNotGarvelUSBRVIInitializer : public nQXTOLK3X100::iCounterRVIInitializer {
 public:
  void initializeDeviceRanges(u64, Map& map, Status& status) override {
    initTOLK3CounterDeviceAttributeRanges(map, status);
  }
  void initializeTimingRanges(u64, Map& map, Status& status) override {
    initTOLK3CounterTimingAttributeRanges(map, status);
    initTOLK3CounterTriggerAttributeRanges(map, status);
  }
  void initializeChannelRanges(u64, u64, Map& map, Status& status) override {
    initTOLK3CounterChannelAttributeRanges(map, status);
  }
  void initializeMeasurement1Ranges(u32 counter, Chip chip, Map& map, Status& status) override {
    initializeInput(1, counter, chip, map, status);
  }
  // The only measurement that starts from the output table instead of the input one. An unknown
  // kind is reported by initialize after the output rows have been applied.
  void initializeMeasurement2Ranges(u32 counter, u32 kind, Chip chip, Map& map, Status& status) override {
    initTOLK3CounterOutputAttributeRanges(map, status);
    initialize(2, kind, counter, chip, map, status);
  }
  void initializeMeasurement3Ranges(u32 counter, Chip chip, Map& map, Status& status) override {
    initializeTimedInput(3, 1, counter, chip, map, status);
  }
  void initializeMeasurement4Ranges(u32 counter, Chip chip, Map& map, Status& status) override {
    initializeTimedInput(4, 1, counter, chip, map, status);
  }
  void initializeMeasurement5Ranges(u32 counter, Chip chip, Map& map, Status& status) override {
    initializeTimedInput(5, 1, counter, chip, map, status);
  }
  void initializeMeasurement6Ranges(u32 counter, Chip chip, Map& map, Status& status) override {
    initializeTimedInput(6, 1, counter, chip, map, status);
  }
  void initializeMeasurement7Ranges(u32 counter, Chip chip, Map& map, Status& status) override {
    initializeTimedInput(7, 1, counter, chip, map, status);
  }
  void initializeMeasurement8Ranges(u32 counter, Chip chip, Map& map, Status& status) override {
    initializeInput(8, counter, chip, map, status);
  }
  void initializeMeasurement9Ranges(u32 counter, Chip chip, Map& map, Status& status) override {
    initializeInput(9, counter, chip, map, status);
  }
  void initializeMeasurement10Ranges(u32 counter, u32 kind, Chip chip, Map& map, Status& status) override {
    initializeTimedInput(10, kind, counter, chip, map, status);
  }
};

// Initialising this object is what registers the class, so it has to stay even though nothing here
// reads it. The string repeats the qualified class name and must be kept in step when the class is
// renamed.
static const auto counterClass =
    registered<tTOLK3CounterNotGarvelUSBRVIInitializer>("nOSTRAX100::tTOLK3CounterNotGarvelUSBRVIInitializer");
}  // namespace nOSTRAX100
