#pragma once
// Tells which accessory a device carries.
#include "platform/qxmhwcfu/configuration.h"
#include "qxmiorlp/attributeReflector.h"

namespace nOSTRA100 {
class tAccessoryRetriever : public iAccessoryRetriever {
 public:
  tAccessoryRetriever(std::string_view host, const Guid& device, Status& status);  // an empty host is this computer
  const nOSTRALP100::tAccessory* retrieveAccessory(Status& status) override;

 private:
  bool isSimulated(Status& status) const;
  struct tFinalizer {
    void operator()(nQXMHWCF100::tMHWConfiguration* configuration) const;
  };
  std::string host;
  Wide wideHost;
  Guid device;
  std::unique_ptr<nQXMHWCF100::tMHWConfiguration, tFinalizer> configuration;
};
}  // namespace nOSTRA100
