// Which error stays, and what it tells.
#include <gtest/gtest.h>

#include "foundation/kernelCall.h"
#include "foundation/onDemandErrors.h"
#include "foundation/reportItems.h"
#include "foundation/statusProxy.h"
#include "foundation/text.h"
#include "platform/qxvdxfu/strings.h"

TEST(Status, FirstErrorStaysForEveryKind) {
  const struct {
    i32 current, next, result;
  } cases[]{{0, 0, 0},   {0, 5, 5},   {0, -5, -5}, {7, 0, 7},   {7, 5, 7},
            {7, -5, -5}, {-7, 0, -7}, {-7, 5, -7}, {-7, -5, -7}};
  for (const auto& c : cases) {
    Status status;
    tStatus record;
    i32 code = c.current;
    status.code = record.code = c.current;
    for (const tStatusProxy proxy : {tStatusProxy(status), tStatusProxy(record), tStatusProxy(code)}) {
      EXPECT_EQ(proxy.raise(c.next, "source", 3), c.result != c.current);
      EXPECT_EQ(proxy.getCode(), c.result) << c.current << " then " << c.next;
    }
    const bool taken = c.result != c.current;
    EXPECT_EQ(tStatusProxy(status).getFile(), taken ? "source" : "");
    EXPECT_EQ(tStatusProxy(record).getComponent(), taken ? "dedoza" : "");
    EXPECT_EQ(tStatusProxy(record).getLine(), taken ? 3u : 0u);
  }
}

TEST(Status, RecordKeepsWhatFits) {
  tStatus record;
  const std::string name = std::string(49, 'a') + "xyz" + std::string(49, 'b');
  record.setCode(-1, "longcomponent", name, 1);
  EXPECT_STREQ(record.component, "longcompo");
  EXPECT_EQ(record.file, std::string(49, 'a') + ".." + std::string(49, 'b'));
  record.clear();
  record.setCode(-1, "dedoza", name.substr(1), 1);
  EXPECT_STREQ(record.component, "dedoza");
  EXPECT_EQ(record.file, name.substr(1));  // exactly 100 characters

  tStatus source;
  source.setCode(-2, "dedoza", "f", 9);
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
  EXPECT_TRUE(record.setCode(-4, "other", "other", 11));
  EXPECT_STREQ(record.file, "f");
  EXPECT_EQ(record.line, 9u);
}

TEST(Status, RecordDump) {
  tStatus record;
  char text[400];
  const std::string first = "\ntStatus contents:\n\tcode = 0\n";
  EXPECT_EQ(record.toString(text, sizeof text), static_cast<i32>(first.size()));
  EXPECT_EQ(text, first);
  record.setCode(-3, "dedoza", "nString", 12);
  record.stack[0] = 0x10;
  const std::string whole =
      "\ntStatus contents:\n\tcode = -3\n\tcomponent name = dedoza\n\tfile name: nString\n\tline number = 12\n"
      "\tstack trace:\n\t\t0x0000000000000010\n\t\t0x0000000000000000\n";
  EXPECT_EQ(record.toString(text, sizeof text), static_cast<i32>(whole.size()));
  EXPECT_EQ(text, whole);
  EXPECT_EQ(record.toString(text, static_cast<u32>(whole.size())), -1);  // no room for the terminator
  for (u32 length = 0; length < whole.size(); ++length) EXPECT_EQ(record.toString(text, length), -1);
  record.structSize = 8;  // a record that ends behind the code
  EXPECT_EQ(record.toString(text, sizeof text), static_cast<i32>(first.size()) + 1);
}

namespace {
std::string entriesOf(Status& status) {  // "43=6177 83=6177:10264 |": keys with their values
  std::string text;
  const auto* description = dynamic_cast<const Description*>(status.getDescription());
  if (!description) return text;
  for (const auto& entry : description->getEntries()) {
    if (entry.kind == Description::eKind::header) text += "(" + std::to_string(entry.number) + ") ";
    if (entry.kind == Description::eKind::newline) text += "| ";
    if (entry.kind != Description::eKind::item) continue;
    text += std::to_string(entry.number) + "=";
    const auto add = [&](const auto* item, auto print) {
      if (!item) return;
      for (const auto& value : item->getValues()) text += print(value) + ",";
      text.back() = ' ';
    };
    const auto number = [](auto value) { return std::to_string(value); };
    const auto* item = entry.value.get();
    add(dynamic_cast<const nQXMDBG100::tPropertyIDReportable*>(item), [](auto p) { return std::to_string(p.id); });
    add(dynamic_cast<const nQXMDBG100::tEnumPropertyReportable*>(item),
        [](auto p) { return std::to_string(p.id) + ":" + std::to_string(p.value); });
    add(dynamic_cast<const nQXMDBG100::tIntrinsicTypeReportable<u32>*>(item), number);
    add(dynamic_cast<const nQXMDBG100::tIntrinsicTypeReportable<u64>*>(item), number);
    add(dynamic_cast<const nQXMDBG100::tIntrinsicTypeReportable<double>*>(item), number);
    add(dynamic_cast<const nQXMDBG100::tIntrinsicTypeReportable<Wide>*>(item),
        [](const Wide& text) { return nString::wideToNarrowString(text); });
  }
  return text;
}
}  // namespace

TEST(Status, OnDemandErrorsTellWhatCollides) {
  using tReport = std::function<void(Status&)>;
  const struct {
    tReport report;
    i32 code;
    u32 line;
    const char* entries;
  } cases[]{
      {[](Status& s) { reportOnDemandTransferUnsupported(10054, s); }, -200734, 29, "166=6177 83=6177:10054 "},
      {[](Status& s) { reportOnDemandTransferConflict(10054, s); }, -200218, 47,
       "(304) 166=4935 83=4935:10390 | 166=6177 83=6177:10054 "},
      {[](Status& s) { reportOnDemandValueConflict(12, s); }, -200217, 65,
       "(304) 166=6252 83=12 | 166=6177 83=6177:10264 "},
      {[](Status& s) { reportOnDemandInvalidValue(12547, false, s); }, -200924, 109,
       "166=8754 36=8754:12547 197=8754:12524,8754:12525 | 166=4935 83=4935:10390 | 166=6177 83=6177:10264 | "
       "166=6252 83=0 "},
      {[](Status& s) { reportOnDemandInvalidValue(12547, true, s); }, -200924, 109,
       "166=8754 36=8754:12547 197=8754:12524,8754:12525,8754:12523 | 166=4935 83=4935:10390 | "
       "166=6177 83=6177:10264 | 166=6252 83=0 "},
      {[](Status& s) { reportOnDemandConflictingAttributes(12525, s); }, -200924, 117,
       "43=6284 25=6284:1 43=8754 25=8754:12525 "},
  };
  for (const auto& c : cases) {
    Status status;
    status.code = 17;
    c.report(status);
    EXPECT_EQ(status.code, c.code);
    EXPECT_EQ(status.getFile(), "statusUtils");
    EXPECT_EQ(status.getLine(), c.line);
    EXPECT_EQ(entriesOf(status), c.entries);

    Status earlier;
    earlier.raise(-1, "first", 1);
    c.report(earlier);
    EXPECT_EQ(earlier.code, -1);
    EXPECT_EQ(earlier.getFile(), "first");
  }
}

TEST(Status, AttributeValuesTellTheirType) {
  Status status;
  raise(status, {-1}, attributeItems(7, 3), attributeItems(7, -1), attributeItems(7, 2.5),
        attributeItems(7, Name(u"x")));
  EXPECT_EQ(entriesOf(status), "43=7 83=7:3 43=7 83=4294967295 43=7 83=2.500000 43=7 83=x ");
}

TEST(Status, DetailsSurviveCopiesCleanUpAndStreams) {
  Status status;
  nQXMDBG100::withOwnStatus(status, [](Status& own) {
    raise(own, {-200077, "expert", 8}, discreteRangeItems(4932, 3.0, {1.0, 2.0}),
          continuousRangeItems(5189, u64{9}, u64{1}, u64{4}));
  });
  nQXMDBG100::withOwnStatus(status, [](Status& own) { own.mergeCode(-5); });
  std::vector<std::byte> bytes;
  nQXORB100::tArrayObjectWriter writer(bytes);
  i32 code = 0;
  Status(status).writeExternal(writer, code);
  Status copy;
  nQXORB100::tArrayObjectReader reader(bytes);
  copy.readExternal(reader, code);
  EXPECT_EQ(code, 0);
  for (Status* one : {&status, &copy}) {
    EXPECT_EQ(one->code, -200077);
    EXPECT_EQ(one->getComponent() + one->getFile(), "dedozaexpert");
    EXPECT_EQ(entriesOf(*one), "43=4932 36=3.000000 19=1.000000,2.000000 43=5189 36=9 115=4 116=1 ");
  }
  for (std::size_t size = 0; size < bytes.size(); ++size) {  // cut streams end with a code
    Status cut;
    i32 cutCode = 0;
    nQXORB100::tArrayObjectReader part({bytes.data(), size});
    cut.readExternal(part, cutCode);
    EXPECT_NE(cutCode, 0) << size;
  }
}

namespace {
class tFakeKernel : public iLib {
 public:
  std::function<void(const tKernelCallRequest&)> answer;
  void call(const tKernelCallRequest* request, u32 size, void* output, u32 outputSize, u32 function, i32&) override {
    EXPECT_EQ(size, 40u);
    EXPECT_EQ(request->replyCapacity, 3072u);
    EXPECT_EQ(function, 4u);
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
  raise(sent, {-50004, "queue", 6}, item(report::device, u32{3}));
  kernel.answer = sends(sent);
  EXPECT_EQ(call(5).code, -50004);
  EXPECT_EQ(call(0).getFile(), "queue");
  EXPECT_EQ(call(-1).code, -1);
  sent.clear();
  sent.raise(6, "queue", 7);
  kernel.answer = sends(sent);
  EXPECT_EQ(call(5).code, 5);

  kernel.answer = [](const tKernelCallRequest& request) { *request.bareCode = -9; };
  EXPECT_EQ(call(5).code, -9);
  EXPECT_EQ(call(5).getComponent(), "dedoza proxy");
  EXPECT_EQ(call(5).getLine(), 363u);
  kernel.answer = [](const tKernelCallRequest& request) { *request.bareCode = 9; };
  EXPECT_EQ(call(5).code, 5);
  EXPECT_EQ(call(0).code, 9);
}
