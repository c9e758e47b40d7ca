export function RailThreadsSection(_props: { sessionId: string }) {
  return null;
}
