/*
 * Records what an open home page still does when nobody touches it. A hook in the page logs
 * React's commits, while listeners outside it print requests and socket frames as they come. After
 * a reload and 20 seconds of settling, the log is emptied, and 75 seconds later its new entries
 * are printed.
 */
import { DESKTOP, startTestApp } from '../e2e/support/app';
import { openHome } from '../e2e/support/chatList';
(async()=>{
const app = await startTestApp();
try {
  const page = await openHome(app, DESKTOP);
  // An init script runs only in documents loaded after it was added, before their own scripts.
  // React looks for the hook when it starts, so the reload below is needed.
  await page.addInitScript(() => {
    const g:any = globalThis; g.__name=(x:any)=>x; g.log=[];
    const visit=(fiber:any, path:string, out:string[])=>{
      const el=fiber.stateNode instanceof HTMLElement?fiber.stateNode:null;
      const t=el?.dataset?.testid; if(t) path=path+'>'+t;
      const type=fiber.type; const name=typeof type==='function'?(type.displayName||type.name||'fn'):type?.render?.name||type?.type?.name;
      if((fiber.flags&1) && (typeof type==='function'||typeof type==='object')) { out.push(path.split('>').slice(-2).join('>')+' :'+name+' '+Object.keys(fiber.memoizedProps||{}).slice(0,6).join(',')+(typeof type==='function'?' '+String(type).slice(0,160):'')); }
      if(fiber.child===fiber.alternate?.child) return;
      for(let c=fiber.child;c;c=c.sibling) visit(c,path,out);
    };
    // Every commit is logged with its full count of rendered components, but only the first six
    // are described.
    g.__REACT_DEVTOOLS_GLOBAL_HOOK__={supportsFiber:true,inject:()=>1,onCommitFiberRoot:(_:number,root:any)=>{const out:string[]=[];visit(root.current,'',out);g.log.push({at:Math.round(performance.now()),n:out.length,out:out.slice(0,6)})}};
  });
  let t0=0; const note=(s:string)=>console.log('NET',Date.now()-t0,s.slice(0,260));
  page.on('request',r=>note('> '+r.method()+' '+r.url()));
  page.on('websocket',s=>{s.on('framesent',({payload})=>note('ws> '+payload));s.on('framereceived',({payload})=>note('ws< '+payload))});
  await page.reload({waitUntil:'commit'}); t0=Date.now();
  // Drops the commits of the start, so that the final log holds only those at rest.
  await page.waitForTimeout(20000); await page.evaluate(()=>{(globalThis as any).log=[]}); console.log('---- rest begins', Date.now()-t0);
  await page.waitForTimeout(75000);
  console.log(JSON.stringify(await page.evaluate(()=>(globalThis as any).log),null,1));
} finally { await app.close(); }
})();
