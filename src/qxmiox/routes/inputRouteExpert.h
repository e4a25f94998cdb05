#pragma once
// Routes whose source terminal the user names.
#include "qxmiox/routes/routeExpert.h"

namespace nOSTRAX100 {
class tInputRouteExpert : public tRouteExpert {
 public:
  // With onboard sources, no name and "OnboardClock" mean the attribute's default.
  explicit tInputRouteExpert(i32 sourceID, bool allowsOnboard = false)
      : source(sourceID), allowsOnboard(allowsOnboard) {}
  void initialize(const tRouteContext& given, Status& status);

  void configureRoute(const Wide& destination, u32 modifiers, const std::string& group, Status& status);
  void canonicalizeSourceTerminal(Status& status) { canonicalize(source, status); }
  bool canRoute(const Wide& terminal, Status& status) const;  // it is the default source
  bool canRouteCurrentSource(Status& status) { return canRoute(read(source, status), status); }

  tAttribute<Name> source;

 private:
  bool isOnboard(const Name& terminal) const;

  const bool allowsOnboard;
};

// An edge or level that the user chooses decides whether the route inverts.
class tInvertibleInputRouteExpert : public tInputRouteExpert {
 public:
  void initialize(const tRouteContext& given, Status& status);
  void configureRouteWithPolarity(const Wide& destination, const std::string& group, Status& status);

  tAttribute<i32> polarity;

 protected:
  tInvertibleInputRouteExpert(i32 sourceID, i32 polarityID, i32 invertingValue, bool allowsOnboard)
      : tInputRouteExpert(sourceID, allowsOnboard), polarity(polarityID), invertingValue(invertingValue) {}

 private:
  const i32 invertingValue;
};
struct tEdgeInvertibleInputRouteExpert : tInvertibleInputRouteExpert {
  tEdgeInvertibleInputRouteExpert(i32 sourceID, i32 edgeID, bool allowsOnboard = false)
      : tInvertibleInputRouteExpert(sourceID, edgeID, value::falling, allowsOnboard) {}
};
struct tLevelInvertibleInputRouteExpert : tInvertibleInputRouteExpert {  // into an active-low terminal
  tLevelInvertibleInputRouteExpert(i32 sourceID, i32 levelID)
      : tInvertibleInputRouteExpert(sourceID, levelID, value::levelAsIs, false) {
    isDestinationLow = true;
  }
};
}  // namespace nOSTRAX100
