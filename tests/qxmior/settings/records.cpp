// Settings records in the bytes that supervisors read.
#include <gtest/gtest.h>

#include <charconv>

#include "families/corvik/settings.h"
#include "families/fendra/settings.h"
#include "families/grolt/settings.h"
#include "families/halvek/settings.h"
#include "families/lumik/settings.h"
#include "families/mezzik/settings.h"
#include "families/nessik/settings.h"
#include "families/orlin/settings.h"
#include "families/r573/settings.h"
#include "families/tesk/settings.h"
#include "families/vondra/settings.h"
#include "families/yurek/settings.h"
#include "families/zaphel/settings.h"
#include "platform/names.h"
#include "platform/qxmdbgu/create.h"
#include "qxmior/settings/accessory.h"
#include "qxmior/settings/deferredRouting.h"
#include "qxmior/settings/device.h"
#include "qxmior/settings/input.h"
#include "qxmior/settings/output.h"

using namespace nOSTRA100;

namespace {
using tBytes = std::vector<std::byte>;

tBytes toBytes(const nQXORB100::iExternalizable& record) {
  tBytes bytes;
  nQXORB100::tArrayObjectWriter writer(bytes);
  i32 code = 0;
  record.writeExternal(writer, code);
  EXPECT_EQ(code, 0);
  return bytes;
}
// Returns the code for the caller to judge. Leftover bytes count as an error only after a
// successful read, since a refused record may stop anywhere.
i32 fromBytes(nQXORB100::iExternalizable& record, const tBytes& bytes) {
  nQXORB100::tArrayObjectReader reader(bytes);
  i32 code = 0;
  record.readExternal(reader, code);
  EXPECT_EQ(code == 0 ? reader.bytesLeft() : 0, 0u);
  return code;
}
// Turns pairs of hex digits into bytes. Spaces may stand between pairs but not inside one, and the
// text must not end in a run of spaces, because the skipping loop has no bound of its own.
tBytes hex(std::string_view text) {
  tBytes bytes;
  for (std::size_t i = 0; i + 1 < text.size(); i += 2) {
    while (text[i] == ' ') ++i;
    u8 value = 0;
    // Parses at most two characters in base 16, so the value fits a byte and no 0x prefix is
    // expected.
    std::from_chars(&text[i], &text[i] + 2, value, 16);
    bytes.push_back(std::byte{value});
  }
  return bytes;
}

// Gives each list some elements and, when asked, each value the next number.
struct tFiller {
  // Applies to lists at every depth: with 2, a list of lists gets two lists of two elements.
  std::size_t elements;
  bool numbered;
  // The last number given out. check() uses the one after it for the primitive ID.
  u64 number = 0;

  // Picks a branch by the shape of the type and calls itself for the parts. The order of the
  // branches matters: texts can be iterated too, so they must be caught before the last branch,
  // which would treat them as lists of characters.
  template <class T>
  void operator()(T& value) {
    if constexpr (requires { T::fields(value); }) {
      // The comma fold visits the fields from left to right, so the numbers follow the order that
      // fields() gives. That has to be the order in the bytes, or the numbered comparison fails.
      std::apply([&](auto&... field) { ((*this)(field), ...); }, T::fields(value));
    } else if constexpr (std::is_arithmetic_v<T>) {
      // Numbers wrap in narrow fields: 257 becomes 1 in a byte. tFormatReader casts its expected
      // number in the same way, so both still agree.
      if (numbered) value = static_cast<T>(++number);
    } else if constexpr (std::is_same_v<T, std::string> || std::is_same_v<T, Wide>) {
      const std::string digits = std::to_string(++number);
      // A text holds its number in decimal digits, so number 12 gives "12" in narrow and wide
      // texts alike.
      if (numbered) value.assign(digits.begin(), digits.end());
    } else if constexpr (std::is_same_v<T, Guid>) {
      (*this)(value.bytes[15]);
    } else if constexpr (std::is_same_v<T, tGeneralIdentifier>) {
      (*this)(value.kind), (*this)(value.device), (*this)(value.component), (*this)(value.instance);
    } else if constexpr (requires { value.value; }) {
      (*this)(value.value);
    } else {
      // Containers with a capacity are set to the wanted number of default elements, which drops
      // their old content. Arrays of fixed size have no capacity and keep their length.
      if constexpr (requires { value.capacity(); }) value.assign(elements, {});
      for (auto& element : value) (*this)(element);
    }
  }
};

// Reads bytes as a format says. b, h, w and q are numbers of 8 to 64 bits with their default behind them and a repeat
// count before them, s and S texts, g a GUID, [] a list; the capital letters below are blocks.
const std::map<char, const char*> blocks{
    {'I', "w1 g s w"},                   // identifier
    {'R', "w 2h w 2h"},                  // interval
    {'T', "I 2w 2w-1"},                  // channel settings tail
    {'U', "w b 3w"},                     // analog trigger
    {'C', "b w R 2b w"},                 // channel of a multiplexed module
    {'V', "3w"},                         // calibration of a channel
    {'K', "5w w1 7w w1 5w w4 2w"},       // timing controller
    {'E', "w5 2w w4 5w q w [w] [w] w"},  // timing engine
    {'P', "I w 2w-1 4w"},                // its peer
    {'H', "4w w5 w"},                    // header of a delta-sigma module
    {'G', "w q 7w [3w] 2w q9223372036854775807"},
    {'F', "w-1 2w [w] [w] 2w"},
};
// One reader and one running number serve the nested calls of read(), so blocks and list elements
// continue where the text around them stopped.
class tFormatReader {
 public:
  tFormatReader(const tBytes& bytes, bool numbered) : reader(bytes), numbered(numbered) {}
  void read(std::string_view format) {
    while (!format.empty()) {
      if (format[0] == ' ') {
        format.remove_prefix(1);
        continue;
      }
      // A missing count parses as 0 and is raised to 1. In "2w-1" the count is 2, the type w and
      // the default -1, so two words of 0xFFFFFFFF are expected.
      const i64 times = std::max<i64>(1, takeNumber(format));
      const char type = format[0];
      std::size_t end = 1;
      // Moves end just behind the bracket that closes this one, counting nested pairs. For "[b]"
      // it stops at 3, and the inner format is the one character between. Other types start with
      // depth 0 and keep end at 1.
      for (int depth = type == '['; depth; ++end) depth += (format[end] == '[') - (format[end] == ']');
      const std::string_view inner = type == '[' ? format.substr(1, end - 2) : "";
      format.remove_prefix(end);
      // The default must touch its letter, and a space must part it from the next count: "w1 2w"
      // is one word of 1 and two of 0, while "w12w" would be a word of 12 and a word of 0.
      const i64 standard = takeNumber(format);
      for (i64 i = 0; i < times; ++i) readOne(type, inner, static_cast<u64>(standard));
    }
  }
  i32 code = 0;
  std::size_t bytesLeft() const { return reader.bytesLeft(); }

 private:
  // Cuts a leading number off the text. Without one, from_chars leaves number at 0 and its pointer
  // at the start, so nothing is removed. It skips no spaces, which keeps a count from being taken
  // as the default of the letter before it.
  static i64 takeNumber(std::string_view& text) {
    i64 number = 0;
    text.remove_prefix(std::from_chars(text.begin(), text.end(), number).ptr - text.begin());
    return number;
  }
  template <class T>
  void expect(T got, u64 standard) {
    ++number;
    // The cast brings the expectation to the width that was read, so a default of -1 means all
    // bits set in 8 to 64 bits. The number advances in both modes, because the message uses it to
    // name the value.
    EXPECT_EQ(got, static_cast<T>(numbered ? number : standard)) << "value " << number;
  }
  template <class Text>
  void expectText(const Text& got) {
    const std::string digits = std::to_string(++number);
    // Texts have no default in the format: unless numbered, they must be empty.
    EXPECT_EQ(got, numbered ? Text(digits.begin(), digits.end()) : Text()) << "value " << number;
  }
  void readOne(char type, std::string_view inner, u64 standard) {
    switch (type) {
      case 'b':
        return expect(reader.readU8(code), standard);
      case 'h':
        return expect(reader.readU16(code), standard);
      case 'w':
        return expect(reader.readU32(code), standard);
      case 'q':
        return expect(reader.readU64(code), standard);
      case 's':
        return expectText(reader.readString(code));
      case 'S':
        return expectText(reader.readWideString(code));
      case 'g':
        // The first eight bytes are read and dropped. The low byte of the second eight is
        // bytes[15], the one that tFiller numbers, so a GUID counts as one value.
        reader.readU64(code);
        return expect(static_cast<u8>(reader.readU64(code)), 0);
      case '[':
        // The count comes from the bytes and not from the format, so one format fits lists of any
        // length. An error ends the loop, however large the count was.
        for (u32 count = reader.readU32(code); count > 0 && code == 0; --count) read(inner);
        return;
      default:
        // Other letters name a block, which is read as a format of its own and may contain further
        // blocks, as C contains R. An unknown letter makes at() throw.
        return read(blocks.at(type));
    }
  }
  nQXORB100::tArrayObjectReader reader;
  bool numbered;
  // Has to advance exactly as tFiller's number does: one for a plain value, text or GUID, four for
  // an identifier, none for the count of a list.
  u64 number = 0;
};

// The check for leftover bytes catches a field that the record writes but the format lacks.
void expectFormat(const tBytes& bytes, const std::string& format, bool numbered) {
  tFormatReader reader(bytes, numbered);
  reader.read(format);
  EXPECT_EQ(reader.code, 0);
  EXPECT_EQ(reader.bytesLeft(), 0u);
}

// Compares a record with its format in three states: as created, with one default element in each
// list, and with two elements and numbered values. The numbered bytes then go through a read and a
// clone.
template <class T>
void check(const std::string& name, std::string format) {
  SCOPED_TRACE(name);
  format += " w-1";  // the primitive id
  Status status;
  // Goes through creation by name, so a class that cannot be created under this name fails here
  // too.
  const auto record = createAs<T>("nOSTRA100::" + name, status);
  ASSERT_TRUE(record);
  // The inner format of a list is not reached while the list is empty, hence the second pass
  // below.
  expectFormat(toBytes(*record), format, false);
  tFiller{1, false}(*record);  // the defaults of elements
  expectFormat(toBytes(*record), format, false);

  // Distinct numbers show swapped fields, which equal defaults would hide, and two elements show
  // whether one ends where the next begins.
  tFiller fill{2, true};
  fill(*record);
  // The filler does not set the primitive ID, which travels last, so it gets the next number by
  // hand. For "w-1 [w] w" the values are 1, then 2 and 3 in the list, then 4, and the ID is 5.
  record->setRuntimePrimitiveID(static_cast<u32>(fill.number + 1));
  const tBytes bytes = toBytes(*record);
  expectFormat(bytes, format, true);

  T copy;
  // Three elements are more than the two that arrive, so a read that appends or fails to shrink a
  // list is noticed.
  tFiller{3, true}(copy);  // nothing of the old content may stay
  EXPECT_EQ(fromBytes(copy, bytes), 0);
  EXPECT_TRUE(copy == *record);
  EXPECT_EQ(copy.getRuntimePrimitiveID(), record->getRuntimePrimitiveID());

  const auto clone = record->clone(status.code);
  // Comparing bytes covers the primitive ID of the clone as well. The cast throws if the clone has
  // another type.
  EXPECT_EQ(toBytes(dynamic_cast<T&>(*clone)), bytes);
}
}  // namespace
// The name serves as the type and, as text, as the creation name and the trace of a failure.
#define RECORD(name, format) check<name>(#name, format)

TEST(SettingsRecords, TravelInTheirFormat) {
  RECORD(tInputImmediateTransferSettings, "w1 3w q w 2q w1 2w I w-1 s w-1 w");
  RECORD(tInputHWTSPControllerSettings, "w4 w2 w1 w100 2w 2w1 2q w I 2w-1 w");
  RECORD(tInputTimingControllerSettings, "K P");
  RECORD(tDSATimingEngineSettings, "5w w1 2w E 2w 6w w1 4w w64 2w 7w w5 2w P");

  RECORD(tAORefactorMemoryMappedSettings, "w-1 [w] w");
  RECORD(tAORefactorDACSettings, "[2w 2w1 w2 I]");
  RECORD(tAOImmedTransferSettings, "3w 2w-1 s w");
  RECORD(tOutputDMATransferSettings, "2w w1 2w 3w-1 I w-1");
  RECORD(tOutputFIFOTransferSettings, "3w q w w-1");
  RECORD(tOutputTimingControllerSettings, "5w 2w1 w w1 w w2 3w w1 3w [w] w1 3w q 5w I w-1 3w");
  RECORD(tOutputHWTSPControllerSettings, "w4 w100 w 2w1 [w] I 3w-1 w");

  RECORD(tCorvikChannelInterfaceSettings, "[C] 2w w5 [w] [w] w 8w T");
  RECORD(tTeskChannelInterfaceSettings, "[C] [w] w12 [V] w T");
  RECORD(tVondraChannelInterfaceSettings, "[C] U T");
  RECORD(tYurekChannelInterfaceSettings, "[C] U T");
  RECORD(tOrlinChannelInterfaceSettings, "[C] [2w 3b w] U [V] T");
  // The doubled brackets are a list of lists: the numbered pass writes two lists of two elements,
  // 16 values in all, each list behind its own count.
  RECORD(tHalvekChannelConfigSettings, "w [[w b w3 w]] w1 T");
  RECORD(tHalvekTimingSettings, "K E w h 2w 2h w 2b w w1073741824 3w w-1 w P");

  RECORD(tZaphelChannelConfigSettings, "H [G] [w w1 w w2 w w4194304 w] T");
  RECORD(tZaphelCalAITimingEngineSettings, "E 2w w1 h w 2I");
  RECORD(tMezzikChannelConfigSettings, "H [G] [w w3 3w R w8388608 w] U T");
  RECORD(tPXIe_R573AIChannelConfigSettings, "H [G] [5w R w8388608 w] U T");
  RECORD(tPXIe_R573AOChannelConfigSettings,
         "H [G] [3w w2 w w4194304 3w] [w q [q] [q] 4w q [w] [w] [w] w [w] [q] 2w] T");
  // The default 255 belongs to a list element, so it is first compared in the pass that adds one
  // default element.
  RECORD(tPXIe_R573InternalStreamSettings, "2w [b255 b w 2b] I");
  RECORD(tLumikChannelConfigSettings, "H [G] [4w w8388608 w] U [w [w]] [2w] w [w [F]] w T");
  RECORD(tFendraChannelConfigSettings, "H [G] [b 6w b 2w b 2w h] U T [I]");
  RECORD(tFendraFaultDetectionSettings, "g b w");
  RECORD(tFendraRawInternalStreamSettings, "2w [b255 b w 2b] I w");
  RECORD(tGroltChannelConfigSettings, "H [G] [4w w3 2w1 w w8388608 2w] U [F] T [I]");
  RECORD(tNessikChannelConfigSettings, "H [G] [F] [3w 2h w R 2w w8388608 2w] U 2w T");

  RECORD(tAccSettings, "I [b]");
  RECORD(tAccessoryLEDSettings, "w-1 I");
  RECORD(tTroviAccessorySettings, "w-1 I");
  RECORD(tCalAccessoryConfigurationSettings, "[w4 w [b] [w] w] 2w 2I");
  RECORD(tGroltAccessoryConfigurationSettings, "4b w w-1 I");

  RECORD(tResamplingDSA_TCXOSettings, "I");
  RECORD(tEEPROMSettings, "I");
  RECORD(tTemperatureSensorSettings, "I");
  RECORD(tCalSourceSettings, "I");
  RECORD(tPowerAmpSettings, "I");
  RECORD(tAnalogTriggerSettings, "6w 3w-1 I");
  RECORD(tCounterTaskSettings, "g S 2w S");
  RECORD(tTEDSSettings, "I w1 [w]");
  RECORD(tRemotingCalibrationManagerSettings, "w g s");
}

// Literal bytes pin down the byte order and the form of lengths. The format checks above read with
// the library's own reader, so they could miss a change made to both reader and writer.
TEST(SettingsRecords, HaveTheBytesThatTheirSupervisorsRead) {
  tAnalogTriggerSettings trigger;
  trigger.word4 = 7;
  // The fields do not travel in the order of their names: word5 comes out as FFFFFFFD in front of
  // word4 with 00000007.
  trigger.word5 = -3;
  trigger.identifier = {Guid::parse("00112233445566778899AABBCCDDEEFF"), "AT", 2};
  trigger.setRuntimePrimitiveID(9);
  EXPECT_EQ(toBytes(trigger), hex("00000000 00000000 00000000 00000000 FFFFFFFD 00000007 FFFFFFFF FFFFFFFF FFFFFFFF"
                                  "00000001 00112233445566778899AABBCCDDEEFF 00000002 4154 00000002 00000009"));

  tGroltAccessoryConfigurationSettings accessory;
  // The value is wider than its place in the bytes: 0x1FF travels as FF and is read back as 0xFF.
  accessory.excitationSource.value = 0x1FF;
  accessory.nominalResistance.value = 2;
  accessory.channel = 5;
  const tBytes bytes =
      hex("FF 00 00 02 00000005 FFFFFFFF 00000001 00000000000000000000000000000000 00000000 00000000"
          "FFFFFFFF");
  EXPECT_EQ(toBytes(accessory), bytes);
  EXPECT_EQ(fromBytes(accessory, bytes), 0);
  EXPECT_EQ(accessory.excitationSource.value, 0xFFu);

  tInputHWTSPControllerSettings controller;
  // The first member is a fraction in units of 2^-64, here one half, and the second is whole
  // seconds: -1 + 0.5 = -0.5. In the bytes the whole seconds come first.
  controller.controller.samplePeriod = {0x8000000000000000, -1};  // half a second below 0
  EXPECT_EQ(toBytes(controller),
            hex("00000004 00000002 00000001 00000064 00000000 00000000 00000001 00000001"
                "FFFFFFFF FFFFFFFF 80000000 00000000 00000000"
                "00000001 00000000000000000000000000000000 00000000 00000000 FFFFFFFF FFFFFFFF 00000000 FFFFFFFF"));

  tDeferredRoutingSettings routing;
  const auto route = std::make_shared<tRouteSpecifierProxy>();
  Status status;
  route->setCollector(&routing);
  route->setDestinations({u"a", u"b"}, status);
  route->setDefaultDevice(trigger.identifier.device, status);
  route->setSource(u"s", status);
  route->setSignalModifiers(2, status);
  route->setPreferredTriggerGroupName("p", status);
  route->attachAttributeToPolarity(3, status);
  route->attachAttributeToSource(4, status);
  route->attachAttributeToDestination(5, status);
  route->setPassthroughTerminalGroupName("g", status);
  route->setErrorOnIdenticalTerminals(1, status);
  route->requestCompile(status);
  routing.timingEngineID = 6;
  routing.productID = 7;
  // The values set above are followed by a byte 01, while the pair 00 00 stands where nothing was
  // set. The length of a wide text counts 16-bit units: "a" is 00000001 0061.
  const tBytes routed =
      hex("00000006 00000007 00000001 00000002 00000001 0061 01 00000001 0062 01"
          "00112233445566778899AABBCCDDEEFF 01 00000001 0073 01 00000002 01 00000001 70 01 00 00"
          "00000003 01 00000004 01 00000005 01 00000001 67 01 01 01 FFFFFFFF 00000000 FFFFFFFF");
  EXPECT_EQ(toBytes(routing), routed);
  tDeferredRoutingSettings arrived;
  EXPECT_EQ(fromBytes(arrived, routed), 0);
  // Puts an error into the status first, to show that a call which is handed a failed status
  // leaves the route as it was.
  status.mergeCode(-1);
  arrived.routes.at(0)->requestRelease(status);  // does nothing
  // Clears the error before the request. Asking again for a route that has arrived must neither
  // list it twice nor change its bytes.
  for (const auto& one : arrived.routes) one->requestCompile(status = {});
  EXPECT_EQ(toBytes(arrived), routed);

  tAORefactorMemoryMappedSettings output;
  output.mappedIOPeerID = 3;
  // The indices are out of order on purpose of the check: they must travel as 1, 0 and not sorted.
  output.registerIndices = {1, 0};
  output.setRuntimePrimitiveID(4);
  EXPECT_EQ(toBytes(output), hex("00000003 00000002 00000001 00000000 00000000 00000004"));
}

TEST(SettingsRecords, SurviveDamagedCounts) {
  const struct {
    const char* bytes;
    i32 code;
    // What the list must hold after the failure. In the last case a count of 3 is accepted with
    // eight bytes left, the list gets three elements, two are read and the third stays 0.
    std::vector<u32> indices;
  } cases[]{
      {"00000003 FFFFFFFF 00000001 00000000", code::outOfMemory, {}},
      {"00000003 00000009 00000001 00000000", code::outOfMemory, {}},  // one more than there are bytes
      {"00000003 00000003 00000001 00000002", code::endOfData, {1, 2, 0}},
  };
  for (const auto& one : cases) {
    SCOPED_TRACE(one.bytes);
    tAORefactorMemoryMappedSettings record;
    // Old content that has to be gone even when the count is refused.
    record.registerIndices = {9};
    EXPECT_EQ(fromBytes(record, hex(one.bytes)), one.code);
    // The field in front of the damaged count keeps the value that was read.
    EXPECT_EQ(record.mappedIOPeerID, 3u);
    EXPECT_EQ(record.registerIndices, one.indices);
  }

  // A word, a GUID and a text length of 0xFFFFFFFF with a single byte behind it.
  tBytes identified = hex("00000001 00112233445566778899AABBCCDDEEFF FFFFFFFF 41");  // w g s
  tRemotingCalibrationManagerSettings narrow;
  EXPECT_EQ(fromBytes(narrow, identified), code::outOfMemory);
  tCounterTaskSettings wide;  // g S
  // Leaves out the leading word, so that the same bytes start with the GUID and the length is
  // taken for a wide text.
  EXPECT_EQ(fromBytes(wide, {identified.begin() + 4, identified.end()}), code::outOfMemory);
}

TEST(SettingsRecords, TimingModesHaveDriverCodes) {
  Status status;
  EXPECT_EQ(translateTimingMode(5, status), 2);
  EXPECT_EQ(translateTimingMode(11, status), 8);
  EXPECT_EQ(status.code, 0);
  // An unknown mode also returns 2, the code of mode 5, so a caller can tell the two apart only by
  // the status.
  EXPECT_EQ(translateTimingMode(12, status), 2);
  EXPECT_EQ(status.code, code::internalInconsistency);
}
