#pragma once
// Routes, terminals and topographies.
#include "platform/names.h"
#include "platform/qxmxdfu/settingsRecord.h"
#include "platform/qxpalu/log.h"
#include "platform/qxvdxfu/records.h"
#include "platform/qxvdxfu/strings.h"

namespace nQXMRU220 {
struct iPrimitiveSettingsManager : virtual Object {   // where routes and experts leave their records
  virtual u32 isRemote(Status&) = 0;                  // 0: this computer
  virtual Wide& getHostName(Wide& out, Status&) = 0;  // this computer: empty
  virtual u32 reservePrimitiveID(Status&) = 0;
  virtual void releasePrimitiveID(u32, Status&) = 0;
  virtual void addPrimitive(const Record&, std::string_view supervisorClass, const Env&, Status&) = 0;
  virtual void removePrimitive(u32 id, const Env&, Status&) = 0;
  virtual void updatePrimitive(const Record&, const Env&, u32 changed, Status&) = 0;
};

struct tRouteSettings : tSettingsRecord<tRouteSettings> {
  Guid device;  // owner of names without a device part
  Wide source;
  std::vector<Wide> destinations;
  u32 modifiers = 0;  // 0 as is, 2 inverted
  static auto fields(auto& s) { return std::tie(s.device, s.source, s.destinations, s.modifiers); }
};

struct tRoute {
  Wide source, destination;  // "/Dev1/PFI0"
  bool isInverted = false;
};
std::vector<tRoute> getRoutes();  // those of all committed tasks

// Puts one route into the settings manager. Trigger groups, attached attributes and the check for identical terminals
// steer the search of a real routing fabric; the simulated modules accept every route.
class tRouteSpecifier {
 public:
  explicit tRouteSpecifier(Status&) {}
  void initialize(iPrimitiveSettingsManager*, Status&);
  void setDefaultDevice(const Guid&, Status&);
  void setSource(const Wide&, Status&);
  void setDestination(const Wide&, Status&);
  void setDestinations(const std::vector<Wide>&, Status&);
  void setSignalModifiers(u32, Status&);
  void setPreferredTriggerGroupName(const std::string&, Status&) {}
  void setPassthroughTerminalGroupName(const std::string&, Status&) {}
  void bounceOffPreferredTriggerGroup(u32, Status&) {}
  void setErrorOnIdenticalTerminals(u32, Status&) {}
  void attachAttributeToPolarity(i32, Status&) {}
  void attachAttributeToSource(i32, Status&) {}
  void attachAttributeToDestination(i32, Status&) {}
  // The record stays in the manager from compile to release. The destructor leaves it there: the manager may be gone.
  void compile(Status&);
  void release(Status&);
  u32 expectsControlOperations(Status&) { return isCompiled(); }
  u32 expectsCommitControlOperation(Status&) { return isCompiled(); }
  u32 expectsUncommitControlOperation(Status&) { return isCompiled(); }
  Op getCommitControlOperation(Status&) { return operation(action::commit); }
  Op getUncommitControlOperation(Status&) { return operation(action::uncommit); }

 private:
  u32 isCompiled() const { return settings.getRuntimePrimitiveID() != Op{}.primitiveID; }
  Op operation(u32 action) const { return isCompiled() ? Op{settings.getRuntimePrimitiveID(), action} : Op{}; }

  void giveBack(Status&);  // the id

  iPrimitiveSettingsManager* manager = nullptr;
  tRouteSettings settings;
};

struct iTerminalUtilities {
  virtual ~iTerminalUtilities() = default;
  virtual void getFullName(const Wide& terminal, const Guid& device, Wide& out, Status&) = 0;  // "/Dev1/PFI0"
  virtual void resolve(const Wide& terminal, const Guid& device, Guid& owner, std::string& localName, Status&) = 0;
  virtual void resolveOwner(const Wide& terminal, Guid& owner, std::string& localName, Status&) = 0;  // full names only
  virtual u32 isSameTerminal(const Wide&, const Wide&, const Guid& device, Status&) = 0;
  virtual const u32& getTerminalID(const Guid& device, const std::string& localName, Status&) = 0;
  virtual u32 hasRoutingAttribute(const Guid& device, u32 terminalID, const std::string& attribute, Status&) = 0;
};
struct tTerminalUtilitiesFactory {
  static iTerminalUtilities* createTerminalUtilities(u32 isRemote, const Wide& host, Status&);
  static void destroyTerminalUtilities(iTerminalUtilities*&, Status&);
};
}  // namespace nQXMRU220

namespace nQXMRU210 {
struct tTopographyInformation {
  u32 version = 0;
  std::vector<std::byte> description;
  std::vector<u32> sideTable;
  std::vector<std::string> terminalSets;
};
struct iTopography : virtual nQXORB100::iCloneableExternalizable {
  virtual const tTopographyInformation* getTopographyInformation() = 0;
};
}  // namespace nQXMRU210

namespace nQXMRU230 {
struct iReferenceCountingTopography : virtual nQXMRU210::iTopography {
  virtual void addRef(i32& code) = 0;
  virtual void release(i32& code) = 0;
};
struct tDecompressor {  // keeps the block as it comes: the router does not read it
  static constexpr u32 kTerminalSets = 32;
  static const nQXMRU210::tTopographyInformation* decompressTopography(tSSVersion, u32 size, const void* block,
                                                                       u32 blockSize, const u32* side, u32 sideEntries,
                                                                       const char* const* terminalSets, void*& handle,
                                                                       i32& code);
  static void cleanupTopographyDecompression(const nQXMRU210::tTopographyInformation*&, void*& handle, i32& code);
};

class tTerminalOperationSpecifier {  // for terminals that need an operation of their own; no module has one
 public:
  void initialize(nQXMRU220::iPrimitiveSettingsManager*, Status&) {}
  void setDefaultDevice(const Guid&, Status&) {}
  void setWhatToDo(u32, Status&) {}
  void setTerminal(const Wide&, Status&) {}
  void compile(Status&) {}
  void release(Status&) {}
  u32 expectsCommitControlOperation(Status&) { return 0; }
  u32 expectsUncommitControlOperation(Status&) { return 0; }
  Op getCommitControlOperation(Status&) { return {}; }
  Op getUncommitControlOperation(Status&) { return {}; }
};
}  // namespace nQXMRU230
