/** Runs a public page from its proposal through the user's decision to the end of its access. */
import { createStore } from 'zustand/vanilla';
import { captureUiFailure, PresentationFailure, type UiFailure } from '@/text/presentationFailure';
import { failureText } from '@/utils/errorText';
import { isJsonObject } from '@/utils/json';
import { randomUUID } from '@/utils/randomUUID';
import { publicPageBootstrap } from './publicPageBootstrap';
import {
  approvePublicPage,
  callPublicPage,
  closePublicPage,
  type PublicPageAddress,
  type PublicPageProposal,
  preparePublicPage,
} from './publicPageBroker';
import { PublicPageDocument, type PublicPagePort } from './publicPageDocument';

type PublicPageState =
  | { phase: 'preparing' }
  | { phase: 'consent'; proposal: PublicPageProposal; isApproving: boolean }
  | { phase: 'active'; document: string }
  | { phase: 'ended'; failure: UiFailure };

type EndingKey = ConstructorParameters<typeof PresentationFailure>[0];

export type PublicPageSession = ReturnType<typeof createPublicPageSession>;

export function createPublicPageSession(address: PublicPageAddress) {
  const { machineId } = address;
  const state = createStore<PublicPageState>(() => ({ phase: 'preparing' }));
  let isLive = true;
  let channel: string | null = null;
  let guard: PublicPageDocument | null = null;

  const closeChannel = (opened: string) =>
    closePublicPage(machineId, opened).catch(() => {
      // The access expires on the machine by itself.
    });

  const close = () => {
    isLive = false;
    guard?.close();
    guard = null;
    if (channel) void closeChannel(channel);
    channel = null;
  };

  const end = (error: unknown) => {
    if (!isLive) return;
    close();
    state.setState({ phase: 'ended', failure: captureUiFailure(error) }, true);
  };
  const endWith = (key: EndingKey) => end(new PresentationFailure(key));

  const answer = async (opened: string, request: unknown, reply: (answer: object) => void) => {
    if (!isJsonObject(request) || request.__norvo !== true) return;
    const { id, method, params } = request;
    if (typeof id !== 'string' || typeof method !== 'string') return;
    try {
      const data = await callPublicPage(machineId, opened, { id, method, params });
      reply({ __norvoReply: true, id, success: true, data });
    } catch (error) {
      reply({ __norvoReply: true, id, success: false, error: failureText(error) });
    }
  };

  return {
    state,

    async prepare(): Promise<void> {
      try {
        const proposal = await preparePublicPage(address);
        // The page was closed meanwhile, and nothing else would close the channel.
        if (!isLive) return void closeChannel(proposal.channel);
        channel = proposal.channel;
        state.setState({ phase: 'consent', proposal, isApproving: false }, true);
      } catch (error) {
        end(error);
      }
    },

    async approve(): Promise<void> {
      const consent = state.getState();
      if (consent.phase !== 'consent' || consent.isApproving) return;
      const { proposal } = consent;
      state.setState({ ...consent, isApproving: true }, true);
      try {
        const isApproved = await approvePublicPage(machineId, proposal);
        if (!isLive) return;
        if (!isApproved) return state.setState(consent, true);
      } catch (error) {
        return end(error);
      }
      const ticket = randomUUID();
      guard = new PublicPageDocument({
        ticket,
        revoked: () => endWith('publicPage.navigationRevoked'),
        call: (request, reply) => void answer(proposal.channel, request, reply),
      });
      const document = publicPageBootstrap(ticket, address.sessionId) + proposal.html;
      state.setState({ phase: 'active', document }, true);
    },

    deny: () => endWith('publicPage.denied'),
    revoke: () => endWith('publicPage.revoked'),
    stop: endWith,

    /** Handles the port that the document in the frame offers. */
    offer: (ticket: unknown, ports: readonly PublicPagePort[]) => guard?.offer(ticket, ports),
    noteLoad: () => guard?.load(),

    /** Ends the access when the page is no longer shown. */
    close,
  };
}
