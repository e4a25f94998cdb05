// Which error stays, and what it tells.
#include <gtest/gtest.h>

#include "foundation/kernelCall.h"
#include "foundation/onDemandErrors.h"
#include "foundation/reportItems.h"
#include "foundation/statusProxy.h"
#include "platform/qxvdxfu/strings.h"
#include "tests/report.h"

// Checks the rule by which errors and warnings displace each other, and that it holds for the
// status object, the plain record and a bare code alike. The later tests follow the details
// attached to an error: how they are cut to fit the record, dumped as text, built from attributes,
// copied, streamed and brought back from a kernel call. Many cases start from a warning, because
// an error already in place would hide the one under test.
TEST(Status, FirstErrorStaysForEveryKind) {
  const struct {
    // Negative codes are errors, positive ones warnings. An error replaces 0 or a warning, a
    // warning replaces only 0: 7 then -5 gives -5, but 7 then 5 stays 7.
    i32 current, next, result;
  } cases[]{{0, 0, 0},   {0, 5, 5},   {0, -5, -5}, {7, 0, 7},   {7, 5, 7},
            {7, -5, -5}, {-7, 0, -7}, {-7, 5, -7}, {-7, -5, -7}};
  for (const auto& c : cases) {
    SCOPED_TRACE(testing::Message() << c.current << " then " << c.next);
    Status status;
    tStatus record;
    i32 code = c.current;
    status.code = record.code = c.current;
    // The proxies refer to the three carriers instead of owning them, so status and record can be
    // examined after the loop. The result of raise tells whether the new code was taken.
    for (const tStatusProxy proxy : {tStatusProxy(status), tStatusProxy(record), tStatusProxy(code)}) {
      EXPECT_EQ(proxy.raise(c.next, "source", 3), c.result != c.current);
      EXPECT_EQ(proxy.getCode(), c.result);
    }
    const bool taken = c.result != c.current;
    // The starting code was assigned directly, without a source, so file and component stay empty
    // unless raise took the new code.
    EXPECT_EQ(tStatusProxy(status).getFile(), taken ? "source" : "");
    EXPECT_EQ(tStatusProxy(record).getComponent(), taken ? "dedoza" : "");
    EXPECT_EQ(tStatusProxy(record).getLine(), taken ? 3u : 0u);
  }
}

TEST(Status, RecordKeepsWhatFits) {
  tStatus record;
  // 49 + 3 + 49 makes 101 characters, one more than the record holds. The middle is replaced by
  // two dots, which leaves 100 and keeps both ends readable.
  const std::string name = std::string(49, 'a') + "xyz" + std::string(49, 'b');
  record.setCode(-1, "longcomponent", name, 1);
  EXPECT_STREQ(record.component, "longcompo");
  EXPECT_EQ(record.file, std::string(49, 'a') + ".." + std::string(49, 'b'));
  // Without clearing, the -1 already in the record would refuse the next one.
  record.clear();
  record.setCode(-1, "dedoza", name.substr(1), 1);
  EXPECT_STREQ(record.component, "dedoza");
  EXPECT_EQ(record.file, name.substr(1));  // exactly 100 characters

  tStatus source;
  source.setCode(-2, "dedoza", "f", 9);
  // Only three entries are filled; the zero behind them ends the stack, and the merge must carry
  // that over too.
  std::fill_n(source.stack, 3, 0xAB);
  record.clear();
  EXPECT_TRUE(record.merge(source));
  EXPECT_EQ(record.code, -2);
  EXPECT_STREQ(record.file, "f");
  EXPECT_EQ(record.line, 9u);
  EXPECT_EQ(record.stack[2], 0xABu);
  EXPECT_EQ(record.stack[3], 0u);
  source.clear();
  source.setCode(-3, "dedoza", "later", 10);
  EXPECT_FALSE(record.merge(source));
  EXPECT_STREQ(record.file, "f");

  record.structSize = 8;  // the rest may belong to somebody else
  record.clear();
  // With a size of 8 only the code is within reach, so the call succeeds while file and line keep
  // the values merged earlier.
  EXPECT_TRUE(record.setCode(-4, "other", "other", 11));
  EXPECT_STREQ(record.file, "f");
  EXPECT_EQ(record.line, 9u);
}

TEST(Status, RecordDump) {
  tStatus record;
  char text[400];
  const std::string first = "\ntStatus contents:\n\tcode = 0\n";
  // The answer is the length without the terminator.
  EXPECT_EQ(record.toString(text, sizeof text), static_cast<i32>(first.size()));
  EXPECT_EQ(text, first);
  record.setCode(-3, "dedoza", "nString", 12);
  // The dump prints entries up to and including the first zero, hence two lines for one address.
  record.stack[0] = 0x10;
  const std::string whole =
      "\ntStatus contents:\n\tcode = -3\n\tcomponent name = dedoza\n\tfile name: nString\n\tline number = 12\n"
      "\tstack trace:\n\t\t0x0000000000000010\n\t\t0x0000000000000000\n";
  EXPECT_EQ(record.toString(text, sizeof text), static_cast<i32>(whole.size()));
  EXPECT_EQ(text, whole);
  // The buffer needs one byte more than the text. Every shorter length, zero included, is answered
  // with -1 instead of a cut text.
  EXPECT_EQ(record.toString(text, static_cast<u32>(whole.size())), -1);  // no room for the terminator
  for (u32 length = 0; length < whole.size(); ++length) EXPECT_EQ(record.toString(text, length), -1) << length;
  record.structSize = 8;  // a record that ends behind the code
  // Only the code line is left, and "-3" is one character longer than the "0" in the first text.
  EXPECT_EQ(record.toString(text, sizeof text), static_cast<i32>(first.size()) + 1);
}

TEST(Status, OnDemandErrorsTellWhatCollides) {
  using tPart = tReported;
  // Building blocks for the expected texts. Their order within a report matters, since the
  // descriptions are compared as whole strings.
  const tPart header = tPart::header(report::header304), newLine = tPart::newLine(),
              timing(report::relatedAttribute, attribute::sampleTimingType), onDemand(report::value, value::onDemand),
              mechanism(report::relatedAttribute, attribute::inputTransferMechanism), dma(report::value, value::dma),
              onDemandTransfer(report::value, value::onDemandTransfer),
              buffer(report::relatedAttribute, attribute::inputBufferSize), noBuffer(report::value, 0),
              waitMode(report::relatedAttribute, attribute::inputWaitMode),
              bufferWait(report::requestedValue, value::bufferWait);
  // Both invalid value reports differ only in the list of allowed wait modes: chipWait is added
  // when the flag is true.
  const auto waitModeNotAllowed = [&](const tPart& allowed) {
    return reported(code::waitModeNotAllowed, {waitMode, bufferWait, allowed, newLine, timing, onDemand, newLine,
                                               mechanism, onDemandTransfer, newLine, buffer, noBuffer});
  };
  const struct {
    // Wrapped in a function so that reports with different arguments fit one table and each can
    // run twice, once over a warning and once over an error.
    std::function<void(Status&)> report;
    u32 line;
    std::string text;
  } cases[]{
      {[](Status& s) { reportOnDemandTransferUnsupported(value::dma, s); }, 29,
       reported(code::mechanismNotOnDemand, {mechanism, dma})},
      {[](Status& s) { reportOnDemandTransferConflict(value::dma, s); }, 47,
       reported(code::mechanismWithOnDemand, {header, timing, onDemand, newLine, mechanism, dma})},
      {[](Status& s) { reportOnDemandValueConflict(12, s); }, 65,
       reported(code::bufferWithOnDemand, {header, buffer, {report::value, 12}, newLine, mechanism, onDemandTransfer})},
      {[](Status& s) { reportOnDemandInvalidValue(value::bufferWait, false, s); }, 109,
       waitModeNotAllowed({report::supportedValues, value::poll, value::yield})},
      {[](Status& s) { reportOnDemandInvalidValue(value::bufferWait, true, s); }, 109,
       waitModeNotAllowed({report::supportedValues, value::poll, value::yield, value::chipWait})},
      {[](Status& s) { reportOnDemandConflictingAttributes(value::yield, s); }, 117,
       reported(code::waitModeNotAllowed, {{report::attribute, attribute::inputMemoryMapped},
                                           {report::conflictingValue, 1},
                                           {report::attribute, attribute::inputWaitMode},
                                           {report::conflictingValue, value::yield}})},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(&c - cases);
    Status status;
    // A warning has to give way to the report; the second round below shows that an error does
    // not.
    status.code = 17;
    c.report(status);
    EXPECT_EQ(describe(status), c.text);
    EXPECT_EQ(status.getFile(), "statusUtils");
    EXPECT_EQ(status.getLine(), c.line);

    Status earlier;
    earlier.raise(-1, "first", 1);
    c.report(earlier);
    EXPECT_EQ(earlier.code, -1);
    EXPECT_EQ(earlier.getFile(), "first");
  }
}

TEST(Status, AttributeValuesTellTheirType) {
  constexpr i32 id = attribute::coupling;
  Status status;
  // One overload for each kind of value: enumeration, integer, floating point and name. The
  // integer -1 is described as its unsigned 32-bit pattern, ~0u.
  raise(status, {-1}, attributeItems(id, value::ac), attributeItems(id, -1), attributeItems(id, 2.5),
        attributeItems(id, Name(u"x")));
  using tPart = tReported;
  const tPart name(report::attribute, id);
  EXPECT_EQ(describe(status), reported(-1, {name, tPart(report::value, value::ac), name, tPart(report::value, ~0u),
                                            name, tPart(report::value, 2.5), name, tPart(report::value, "x")}));
  Status dropped;  // a value of an enumeration is known to be one
  const nQXMDBG100::tEnumPropertyReportable enumerated({id, value::ac}, dropped);
  // Each group puts the attribute first and its value second, so index 1 is the value of the first
  // group.
  const auto& items = dynamic_cast<const Description&>(*status.getDescription()).getEntries();
  EXPECT_TRUE(items[1].value->isEqual(enumerated, dropped));
}

TEST(Status, DetailsSurviveCopiesCleanUpAndStreams) {
  Status status;
  // The function works on a status of its own, which is merged into the outer one afterwards. The
  // second call brings -5, which must disturb neither the first code nor its items.
  nQXMDBG100::withOwnStatus(status, [](Status& own) {
    raise(own, {code::valueOutOfRange, "expert", 8}, discreteRangeItems(attribute::sampleClockRate, 3.0, {1.0, 2.0}),
          continuousRangeItems(attribute::pretriggerSamples, u64{9}, u64{1}, u64{4}));
  });
  nQXMDBG100::withOwnStatus(status, [](Status& own) { own.mergeCode(-5); });
  std::vector<std::byte> bytes;
  nQXORB100::tArrayObjectWriter writer(bytes);
  i32 code = 0;
  // Written from a temporary copy, so copying has to preserve the items as well. The list in the
  // loop below copies both once more.
  Status(status).writeExternal(writer, code);
  Status copy;
  nQXORB100::tArrayObjectReader reader(bytes);
  copy.readExternal(reader, code);
  EXPECT_EQ(code, 0);
  for (const Status& one : {status, copy}) {
    EXPECT_EQ(one.getComponent() + one.getFile(), "dedozaexpert");
    EXPECT_EQ(describe(one), reported(code::valueOutOfRange, {{report::attribute, attribute::sampleClockRate},
                                                              {report::requestedValue, 3},
                                                              {report::allowedValues, 1, 2},
                                                              {report::attribute, attribute::pretriggerSamples},
                                                              {report::requestedValue, 9},
                                                              {report::upperBound, 4},
                                                              {report::lowerBound, 1}}));
  }
  // Every proper prefix is tried, from no bytes up to all but the last one.
  for (std::size_t size = 0; size < bytes.size(); ++size) {  // cut streams end with a code
    Status cut;
    i32 cutCode = 0;
    nQXORB100::tArrayObjectReader part({bytes.data(), size});
    cut.readExternal(part, cutCode);
    EXPECT_NE(cutCode, 0) << size;
  }
}

namespace {
// Stands in for the kernel side: it checks the fixed parts of the request, fills the output, and
// then lets the test's answer write a reply or a bare code.
class tFakeKernel : public iLib {
 public:
  std::function<void(const tKernelCallRequest&)> answer;
  void call(const tKernelCallRequest* request, u32 size, void* output, u32 outputSize, u32 function, i32&) override {
    EXPECT_EQ(size, 40u);
    EXPECT_EQ(request->replyCapacity, 3072u);
    EXPECT_EQ(function, 4u);
    // The output is filled before the answer runs, so it holds data even in the calls that report
    // an error.
    std::fill_n(static_cast<char*>(output), outputSize, 'x');
    if (answer) answer(*request);
  }
  void createObject(std::string_view, Status&) override {}
  void releaseObject(Status&) override {}
};
}  // namespace

TEST(KernelCall, BringsTheStatusBack) {
  tFakeKernel kernel;
  std::array<std::byte, 3> output{};
  const auto call = [&](i32 before) {
    Status status;
    status.code = before;
    callKernel(kernel, 4, {}, output, status);
    return status;
  };
  const auto sends = [](const Status& status) {
    // Captures the status by value, so changing the original later does not alter an answer
    // already installed. The stream has to fit into the reply behind its first four bytes.
    return [=](const tKernelCallRequest& request) {
      std::vector<std::byte> bytes;
      nQXORB100::tArrayObjectWriter writer(bytes);
      i32 code = 0;
      status.writeExternal(writer, code);
      auto* reply = static_cast<std::byte*>(request.reply);
      reply[0] = std::byte{1};
      std::copy(bytes.begin(), bytes.end(), reply + 4);
    };
  };
  EXPECT_EQ(call(0).code, 0);
  EXPECT_EQ(output[2], std::byte{'x'});

  Status sent;
  raise(sent, {code::notFound, "queue", 6}, item(report::device, u32{3}));
  kernel.answer = sends(sent);
  // The kernel's error displaces the warning 5 and brings its file name along, but not an error of
  // -1 that was there before.
  EXPECT_EQ(call(5).code, code::notFound);
  EXPECT_EQ(call(0).getFile(), "queue");
  EXPECT_EQ(call(-1).code, -1);
  sent.clear();
  sent.raise(6, "queue", 7);
  kernel.answer = sends(sent);
  // The warning 6 from the kernel does not replace the caller's own warning 5.
  EXPECT_EQ(call(5).code, 5);

  kernel.answer = [](const tKernelCallRequest& request) { *request.bareCode = -9; };
  EXPECT_EQ(call(5).code, -9);
  // A bare code brings no source, so component and line name the calling side instead.
  EXPECT_EQ(call(5).getComponent(), "dedoza proxy");
  EXPECT_EQ(call(5).getLine(), 363u);
  kernel.answer = [](const tKernelCallRequest& request) { *request.bareCode = 9; };
  EXPECT_EQ(call(5).code, 5);
  EXPECT_EQ(call(0).code, 9);
}
